namespace Dravon;

public sealed partial class MenuMode_Attributes
{
    /// <summary>
    /// One skill with its rank: dark while it is locked, and framed in the colour of its buff once open.
    /// </summary>
    public sealed class SkillChartCard
    {
        public const int Cells = 3;

        static readonly Colour ColourStage = Colour.FromBytes(47, 163, 178);

        /// <summary>Dark, but the skill can still be told from others.</summary>
        static readonly Colour ColourStageLocked = Colour.FromBytes(58, 74, 87), ColourImageLocked = Colour.FromBytes(150, 158, 168);

        static readonly Colour ColourProgressTextLocked = Colour.FromBytes(128, 128, 128);
        static readonly Colour ColourTextLocked = Colour.FromBytes(192, 192, 192);
        static readonly Colour ColourOutlineLocked = Colour.FromBytes(96, 96, 96);
        static readonly Colour ColourOutlineGeneric = Colour.FromBytes(255, 133, 33);
        static readonly Colour ColourOutlineElixir = Colour.FromBytes(255, 57, 255);

        /// <summary>The first word that a buff's name holds decides.</summary>
        static readonly (string Word, Colour Colour)[] Outlines =
        [
            ("Yellow", MenuMode_Helpers.ColourElementYellow),
            ("Red", MenuMode_Helpers.ColourElementRed),
            ("Blue", MenuMode_Helpers.ColourElementBlue),
            ("Green", MenuMode_Helpers.ColourElementGreen),
            ("Purple", MenuMode_Helpers.ColourElementPurple),
            ("Oil", Colour.FromBytes(20, 24, 55)),
            ("Elixir", ColourOutlineElixir),
            ("Pink", ColourOutlineElixir),
            ("Gold", Colour.FromBytes(242, 193, 19)),
            ("XP", Colour.FromBytes(78, 214, 252)),
        ];

        readonly UIBorder uiBorderMain;
        readonly UIShapedBorder uiBorderStage;
        readonly UIImage uiImageGlow;
        readonly UIImage uiImageArrow;
        readonly XUIButton button = new();
        readonly XUIProgressBar progress = new();
        readonly XUIImageLoader imageLoader = new();

        /// <param name="onClick">Null for a card that is only shown.</param>
        public SkillChartCard(UIElement uiRoot, Action<SkillChartCard>? onClick)
        {
            var host = uiRoot.Host;
            uiBorderMain = host.Need<UIBorder>("Border: Main");
            uiBorderStage = host.Need<UIShapedBorder>("Border: Stage");
            uiImageGlow = host.Need<UIImage>("Image: Glow");
            uiImageArrow = host.Need<UIImage>("Image: Arrow");
            progress.Bind(host.Need<UIElement>("UI Progress Bar"));
            imageLoader.Bind(host.Need<UIImage>("Image"), handleImageVisibility: true);
            button.Bind(host.Get<UIButton>(), _ => onClick?.Invoke(this), XUIButton.StateType.AnimateImageBrightness);
            if (onClick != null)
                button.InstallEventHandlers();
        }

        public AttributeLayoutManager.Item LayoutItem { get; private set; } = new();

        public static Colour OutlineOf(string? buff)
        {
            foreach (var (word, colour) in Outlines)
            {
                var start = buff?.IndexOf(word, StringComparison.Ordinal) ?? -1;
                if (start >= 0 && (start + word.Length == buff!.Length || char.IsUpper(buff[start + word.Length])))
                    return colour;
            }

            return ColourOutlineGeneric;
        }

        public void Populate(AttributeLayoutManager.Item item)
        {
            LayoutItem = item;
            button.SetText(AttributeCardDefinition.GetCardName(item.FriendlyID));
            progress.SetRange(0, item.MaxLevel);
            Refresh();
            if (item.GetBaseCardDef(0)?.CardIcon is { Length: > 0 } icon)
                imageLoader.LoadFromPath(icon);
        }

        /// <param name="levelAdjust">Ranks that the player is about to buy.</param>
        public void Refresh(int levelAdjust = 0)
        {
            var level = (LayoutItem.GetCardDef(orBaseCard: false)?.Level ?? 0) + levelAdjust;
            var open = LayoutItem.IsUnlocked;
            var mastered = open && level >= LayoutItem.MaxLevel;
            var light = open ? Colour.White : ColourImageLocked;

            uiBorderMain.Colour = open ? OutlineOf(LayoutItem.GetBaseCardDef(1)?.Buff) : ColourOutlineLocked;
            uiBorderStage.Colour = open ? ColourStage : ColourStageLocked;
            uiImageGlow.SetDrawn(open);
            uiImageArrow.AtlasSprite = mastered ? "SquadCard_ArrowGreen" : "SquadCard_Arrow";
            uiImageArrow.TintColour = light;
            button.SetTextColour(open ? Colour.White : ColourTextLocked);
            button.SetImageColour(light);
            button.RefreshImageColour();
            progress.SetValueBarAtlasSprite(mastered ? "SquadCard_BarGreen" : "SquadCard_BarBlue");
            progress.SetTextColour(open ? Colour.White : ColourProgressTextLocked);
            progress.SetValue(level);
            progress.Update();
        }

        public void CleanUp() => imageLoader.CleanUp();
    }
}
