/*
 * Shows the captain's page by passing the page's calls on to a list of sections. Bind makes the
 * sections from their grids, OnBegin fills them, and Update and OnEnd reach those that have work
 * per step or on leaving. When the player's cards change, a section fills itself again unless it
 * overrides that. The squad section passes step and clean-up on to its card tiles in turn.
 */
namespace Dravon;

public sealed partial class MenuMode_Options
{
    /// <summary>The captain's page. Its sections are filled at each visit, and when the player's cards change.</summary>
    public sealed partial class PageProfile : PageBase
    {
        /// <summary>
        /// Empty until Bind, so that a call before it does nothing. The order set there is the
        /// order in which the sections are filled, stepped and cleaned up.
        /// </summary>
        SectionBase[] sectionList = [];

        public override void Bind(UIElement root)
        {
            base.Bind(root);

            // Not by a search: the squad's cards have grids of the same names.
            var list = root.Host.Need("StackPanel:Content");
            UIGrid Grid(string name) => list.AtPath($"Grid: {name}")!.Get<UIGrid>()!;
            sectionList =
            [
                new Section_Basic(Grid("Basic").Host, Buttons), new Section_Quests(Grid("Quests")),
                new Section_Skills(Grid("Skills").Host, Buttons), new Section_Squad(Grid("Squad").Host),
                new Section_Stats(Grid("Stats").Host), new Section_XP(Grid("XP").Host, Buttons),
            ];
        }

        public override void OnBegin() => Array.ForEach(sectionList, static section => section.Populate());

        public override void OnEnd() => Array.ForEach(sectionList, static section => section.CleanUp());

        public override void Update() => Array.ForEach(sectionList, static section => section.Update());

        public override void OnCardsChanged() => Array.ForEach(sectionList, static section => section.OnCardsChanged());

        /// <summary>Those below the root that are numbered from 0, up to the first that is missing.</summary>
        static IEnumerable<SceneObject> Numbered(SceneObject root, string name) =>
            Enumerable.Range(0, 10).Select(index => root.Below<UIElement>($"{name} {index}"))
                .TakeWhile(element => element != null).Select(element => element!.Host);

        /// <summary>
        /// The name is given without its prefix: "Spent" writes to the element "TextBlock: Spent"
        /// below the section's own root, so sections may use the same names.
        /// </summary>
        static void ShowNumber(SceneObject root, string name, long number) =>
            root.Need<UITextBlock>($"TextBlock: {name}").Text = MenuMode_Helpers.FormatNumber(number);

        abstract class SectionBase
        {
            public abstract void Populate();

            /// <summary>
            /// Empty by default, as is Update, so that a section overrides them just when it has
            /// something to release or to step.
            /// </summary>
            public virtual void CleanUp()
            {
            }

            public virtual void Update()
            {
            }

            /// <summary>
            /// Populate runs again here without a CleanUp in between, so a section that keeps this
            /// default must be able to fill itself repeatedly.
            /// </summary>
            public virtual void OnCardsChanged() => Populate();
        }

        /// <summary>The day's stars, for a player who may raid other captains.</summary>
        sealed class Section_Quests(UIGrid root) : SectionBase
        {
            public override void Populate()
            {
                // Read at each filling, so a captain who unlocks raids sees the stars at the next
                // visit or change of cards.
                var unlocked = Carrier.IsUnlocked;
                root.Host.Need("Button:PvPStars").Active = unlocked;
                root.SetShown(unlocked);
            }
        }

        sealed class Section_Skills : SectionBase
        {
            readonly SceneObject root;

            public Section_Skills(SceneObject root, XUIButtonSet buttons)
            {
                this.root = root;
                buttons.Bind(root, "Button: Review", _ => MenuController.TransitionToMode(MenuModes.Attributes));
            }

            public override void Populate()
            {
                var layout = AttributeLayoutManager.Instance;
                // The items of both trees are joined into one set, so that a single sum covers the
                // points spent in either. The set is built anew each time and so follows the
                // current layout.
                var bothTrees =
                    new MenuMode_Attributes.SkillSet(0, [.. layout.BaseLayoutItems, .. layout.HeroLayoutItems]);
                ShowNumber(root, "Spent", bothTrees.GetPointsSpent());
                ShowNumber(root, "Remaining", Profile.HeroPoints);
            }
        }

        sealed class Section_Squad : SectionBase
        {
            const float PreviewSeconds = 1;

            readonly UITextBlock uiTextBlockLocked;
            /// <summary>
            /// One tile for each numbered place in the scene, ten at most and ending at the first
            /// gap. A tile's index is both the number in its element's name and the member's place
            /// in the squad.
            /// </summary>
            readonly List<XUIMiniSquadCard> squadCards = [];

            public Section_Squad(SceneObject root)
            {
                uiTextBlockLocked = root.Need<UITextBlock>("TextBlock: Locked");
                foreach (var place in Numbered(root, "Card"))
                {
                    var tile = new XUIMiniSquadCard();
                    tile.Bind(place);
                    tile.EnableClick(_ => MenuController.TransitionToMode(MenuModes.Squad));
                    tile.EnabledPreviewOnLongClick(PreviewSeconds);
                    tile.EnabledPreviewOnPressureTouch();
                    squadCards.Add(tile);
                }
            }

            public override void Populate()
            {
                // Null when the squad builder is not to be shown, and also when there is no
                // barrack, as the default entry of an empty list has no card. Either way the
                // locked text appears and the tiles are hidden.
                var barrack = SquadBuilderHelper.ShowSquadBuilder()
                    ? BarrackCardDefinition.BuildBarrackList().FirstOrDefault().Card
                    : null;
                var raiding = barrack == null ? null : new BarrackDraft(barrack);
                uiTextBlockLocked.SetDrawn(barrack == null);
                foreach (var (index, tile) in squadCards.Index())
                {
                    tile.GetUIElement()!.SetShown(barrack != null);
                    // A place without a member is shown as a mystery. Without a barrack the hidden
                    // tiles are reset in the same way, so that no former member is left in them.
                    if (raiding?.MemberAt(index) is { } member)
                        tile.Populate(member, showRank: true, showATK: false);
                    else
                        tile.PopulateAsMystery();
                }
            }

            /// <summary>
            /// The tiles are plain objects made by this section, so the page's step has to be
            /// handed on to them, as does the clean-up below.
            /// </summary>
            public override void Update() => squadCards.ForEach(static tile => tile.Update());

            public override void CleanUp() => squadCards.ForEach(static tile => tile.CleanUp());
        }

        sealed class Section_Stats(SceneObject root) : SectionBase
        {
            public override void Populate()
            {
                MenuMode_Helpers.GetLeagueIconsFromIndex(Profile.PersonalLeague, out var major, out var minor);
                root.Need<UIImage>("Image: Badge Major").AtlasSprite = major;
                var minorBadge = root.Need<UIImage>("Image: Badge Minor");
                // Some leagues have no minor badge and give an empty name. The image is then
                // hidden and its sprite left alone, so that no sprite is looked up by an empty
                // name.
                minorBadge.SetShown(minor.Length > 0);
                if (minor.Length > 0)
                    minorBadge.AtlasSprite = minor;

                root.Need<UITextBlock>("TextBlock: League Name").Text =
                    LeaderboardUIManager.Instance.GetLeagueName(Profile.PersonalLeague, "<MAJOR> <MINOR>");
                ShowNumber(root, "Trophies", Profile.Trophies);
                ShowNumber(root, "Legend Points", Profile.Commodity(Leaderboards.LegendPoints));
                // A player without the card for won raids has a count of 0.
                ShowNumber(root, "Attacks Won", Profile.FindCard(Leaderboards.WonRaids)?.ValuePvP ?? 0);
                ShowNumber(root, "Troops Donated", Profile.Commodity(Commodities.TroopDonations));
            }
        }
    }
}
