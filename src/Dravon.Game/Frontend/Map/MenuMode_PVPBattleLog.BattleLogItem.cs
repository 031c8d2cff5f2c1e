namespace Dravon;

public sealed partial class MenuMode_PVPBattleLog
{
    /// <summary>One raid: against whom, how it went, what it took, and who went ashore.</summary>
    sealed class BattleLogItem
    {
        const int Stars = 3;

        static readonly Colour ColorBorderResultLost = Colour.FromBytes(227, 1, 51);
        static readonly Colour ColorBorderResultWon = Colour.FromBytes(12, 219, 37);

        readonly MenuMode_PVPBattleLog owner;
        readonly SceneObject goPanel;
        readonly XUIButtonSet buttons = new();
        readonly XUIButton buttonRevenge;
        readonly XUIMiniSquadCard[] cardList = new XUIMiniSquadCard[SquadManager.CardsPerBank];
        readonly UITextBlock uiTextBlockActionInfo;
        readonly ShownTime shownAge = new(), shownShield = new();
        MetaBattleLog? logItem;

        public BattleLogItem(MenuMode_PVPBattleLog screen, SceneObject panel)
        {
            (owner, goPanel) = (screen, panel);
            uiTextBlockActionInfo = panel.Need<UITextBlock>("TextBlock: Action Info");
            buttons.Bind(panel, "Button: Menu", OnClickMenu);
            buttonRevenge = buttons.Bind(panel, "Button: Revenge", _ => owner.StartRevengeAttack(logItem!));
            buttons.InstallEventHandlers();
            for (var slot = 0; slot < cardList.Length; slot++)
            {
                var card = cardList[slot] = new();
                card.Bind(panel.Need($"Grid: Card {slot}").Need("UI Small Squad Card"));
                card.EnabledPreviewOnClick();
                card.EnabledPreviewOnPressureTouch();
            }
        }

        /// <param name="entry">Null hides the row.</param>
        public void Show(MetaBattleLog? entry)
        {
            logItem = entry;
            goPanel.Get<UIElement>()!.SetShown(entry != null);
            if (entry == null)
                return;

            entry.ShowOpponent(goPanel);
            ShowVIP(entry.VIPPoints);
            ShowResult(entry);
            ShowLoot(entry);
            ShowSquad(entry.SquadCards?.Split(';', StringSplitOptions.RemoveEmptyEntries) ?? []);
            buttonRevenge.GetUIButton()!.SetShown(!entry.Attack);
            shownAge.Forget();
            shownShield.Forget();
            Update();
        }

        public void Update()
        {
            if (logItem is not { } entry)
                return;

            if (shownAge.Changes(entry.Age))
            {
                uiTextBlockActionInfo.Text = TextManager.Msg(
                    entry.PierAttacked < 0 ? "BATTLELOG_Item_ActionInfoNoPier" : "BATTLELOG_Item_ActionInfo",
                    ("<PIER>", entry.PierNumber), ("<TIME>", MenuMode_Helpers.FormatTimeAgo(entry.Age)));
            }

            UpdateRevenge(entry);
            foreach (var card in cardList)
                card.Update();
        }

        public void CleanUp()
        {
            buttons.RemoveEventHandlers();
            foreach (var card in cardList)
            {
                card.DisableClick();
                card.CleanUp();
            }
        }

        /// <summary>While the opponent is known to be shielded, the button counts that down.</summary>
        void UpdateRevenge(MetaBattleLog entry)
        {
            var left = entry.ProfileID is { } opponent && owner.shieldEndTimes.TryGetValue(opponent, out var end)
                ? Math.Max(0, Math.Ceiling(end.SpanToServer().TotalSeconds))
                : 0;
            var shield = TimeSpan.FromSeconds(left);
            if (!shownShield.Changes(shield))
                return;

            buttonRevenge.SetText(
                left > 0 ? MenuMode_Helpers.FormatTimeShort(shield) : TextManager.Msg("BATTLELOG_Item_Revenge"));
            buttonRevenge.EnableButton(left == 0 && !entry.Revenged);
            if (left > 0)
                buttonRevenge.GetUITextBlock().Alive?.FontColour = Colour.White;
        }

        void ShowVIP(int points)
        {
            var crest = VIPManager.Instance.CrestOf(points);
            goPanel.Need<UIElement>("Grid: VIP").SetShown(crest.Length > 0);
            goPanel.Need<UIImage>("Image: VIP").AtlasSprite = crest;
        }

        void ShowResult(MetaBattleLog entry)
        {
            var (side, outcome) = (entry.Attack ? "Attack" : "Defense", entry.Defeated ? "Lost" : "Won");
            goPanel.Need<UIBorder>("Border: Result").Colour =
                entry.Defeated ? ColorBorderResultLost : ColorBorderResultWon;
            SetText("Result", TextManager.Msg($"BATTLELOG_Item_{side}{outcome}"));
            SetText("Action", TextManager.Msg($"BATTLELOG_Item_Action{side}"));
            SetText("Action Result", TextManager.Msg($"BATTLELOG_Item_{outcome}"));
            SetText("Delta Trophies", MenuMode_Helpers.FormatNumber(entry.WinTrophy2));
            SetText("Percentage", MenuMode_Helpers.FormatPercentage(entry.PercentComplete2));
            for (var star = 0; star < Stars; star++)
            {
                var (image, halves) = (goPanel.Need<UIImage>($"Image: Star {star + 1}"), entry.HalfStars - 2 * star);
                image.SetDrawn(halves > 0);
                image.FillAmount = Maths.Clamp01(halves / 2f);
            }
        }

        void ShowLoot(MetaBattleLog entry)
        {
            foreach (var (name, amount) in entry.Loot)
                SetText(name, MenuMode_Helpers.FormatNumberToMinimal(amount));
        }

        void ShowSquad(string[] members)
        {
            foreach (var (slot, card) in cardList.Index())
            {
                card.GetUIElement()!.SetShown(slot < members.Length);
                if (slot >= members.Length)
                    continue;

                var member = new FriendlyIDData(members[slot]);
                if (member.CardDuplicates > 0
                    && CardDefinitionManager.Instance.DummyCardFromFriendlyID(member.CardID) is { } veteran)
                {
                    veteran.ValueStore += member.CardDuplicates;
                    card.Populate(veteran);
                }
                else
                {
                    card.Populate(member.CardID, showRank: true, showATK: true);
                }

                card.HideNew();
            }
        }

        void SetText(string name, string text) => goPanel.Need<UITextBlock>($"TextBlock: {name}").Text = text;

        void OnClickMenu(UIControl control)
        {
            if (logItem is not { ProfileID: { } opponent } entry)
                return;

            List<(string, Action<UIControl>?)> options =
            [
                (TextManager.Msg("CHAT_PopUpMenu_ViewBase"),
                    _ => MenuMode_IslandInspector.ShowIslandForPlayer(opponent, entry.LeagueLevel, entry.Trophies)),
            ];
            if (CartelHelpers.GetCanViewCartel(entry.CartelUID))
            {
                options.Add((TextManager.Msg("CHAT_PopUpMenu_ViewCartel"),
                    _ => MenuMode_CartelView.ShowWithCartel(entry.CartelUID!)));
            }

            ModalPopupMenuDialog.FetchDialog().Alive?.InvokeDialog(
                ScreenRoom.AreaOf(control).Center, $"{entry.Name}", options);
        }
    }
}
