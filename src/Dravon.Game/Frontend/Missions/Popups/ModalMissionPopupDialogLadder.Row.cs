namespace Dravon;

public sealed partial class ModalMissionPopupDialogLadder
{
    /// <summary>One stage of the ladder: its prize, whether it is done, and another player who stands on it.</summary>
    sealed class UILadderVerticalItem
    {
        const float MiniCardHeight = 130, ScalePlayerBadgeDuration = 0.5f;

        static readonly Colour ColourPanelActive = new(2, 2, 2), ColourTextDefault = Colour.FromBytes(160, 160, 160);

        readonly UIButton row;
        readonly XUIButton button, buttonPlayer;
        readonly XUIMiniSquadCard miniCard = new();
        readonly XUIImageLoader imageLoader = new();
        readonly FriendlyIDData? prize;
        MemberStats? playerStats;

        public UILadderVerticalItem(MetaMissionData mission, int stageIndex, Action<int> onClick, UIStackPanel parent)
        {
            StageIndex = stageIndex;
            row = MenuController.Instance.UiPrefabs!.PrefabMissionLadderVerticalItem!.Copy().Get<UIButton>()!;
            row.Host.Name = $"Button: Stage {stageIndex + 1}";
            parent.InsertChild(1, row);

            button = new(row, _ => onClick(stageIndex), XUIButton.StateType.AnimateBorderColoursNotSize);
            buttonPlayer = new(row.Host.Need<UIButton>("Button"),
                badge => ModalMissionPopupPlayerToolTip.ShowTip(badge, playerStats!, mission.Hash),
                XUIButton.StateType.AnimateBorderColoursNotSize);
            button.InstallEventHandlers();
            buttonPlayer.InstallEventHandlers();
            imageLoader.Bind(row.Host.Need<UIImage>("Image: Player"), handleImageVisibility: true);

            row.Host.Need<UITextBlock>("TextBlock: Level").Text =
                TextManager.Msg(
                    "MODALMISSIONDIALOG_Ladder_LevelX", ("<VALUE>", MenuMode_Helpers.FormatNumber(stageIndex + 1)));
            miniCard.Bind(row.Host.Need("UI Small Squad Card"));
            miniCard.SetSizeFromHeight(MiniCardHeight);
            ShowReward(miniCard, prize = mission.GetDisplayReward(stageIndex));
        }

        public int StageIndex { get; }

        public void ShowFor(int missionStage, bool missionFinished)
        {
            var done = missionFinished || StageIndex < missionStage;
            var (current, locked) = (!done && StageIndex == missionStage, !done && StageIndex > missionStage);
            miniCard.SetGreyedOut(locked);
            miniCard.PreviewCaption = done || prize == null ? "" : PrizeHeading(prize.IsGuaranteed);
            Draw("Grid: Locked", locked);
            Draw("Grid: Ticked", done);
            ShowHighlight(current);
            row.Host.Need<UITextBlock>("TextBlock: Level").FontColour = current ? Colour.White : ColourTextDefault;
            button.SetBorderColour(current ? ColourPanelActive : Colour.White);
        }

        public void ShowHighlight(bool shown) => Draw("Grid: Highlight", shown);

        /// <summary>The same player always gets the same portrait.</summary>
        public void ShowPlayer(MemberStats player, List<SquadCardDefinition> portraits)
        {
            if (!player.ProfileID.Valid || portraits.Count == 0)
                return;

            var hash = Helper.GenerateHash(player.ProfileID.ToString().ToCharArray());
            playerStats = player;
            imageLoader.LoadFromPath(portraits[Math.Abs(hash % portraits.Count)].Icon, () =>
            {
                var badge = buttonPlayer.GetUIButton()!;
                badge.Scale = new(0.001f);
                Draw("Grid: Player", true);
                Tween.Value(
                    badge.Host, badge.Scale, Vector2.One, ScalePlayerBadgeDuration, scale => badge.Scale = scale);
            });
        }

        public void RemoveEventHandlers()
        {
            button.RemoveEventHandlers();
            buttonPlayer.RemoveEventHandlers();
            miniCard.DisableClick();
        }

        public void CleanUp()
        {
            miniCard.CleanUp();
            imageLoader.CleanUp();
            row.Parent.Alive?.DestroyChild(row);
        }

        void Draw(string name, bool drawn) => row.Host.Need<UIElement>(name).SetDrawn(drawn);
    }
}
