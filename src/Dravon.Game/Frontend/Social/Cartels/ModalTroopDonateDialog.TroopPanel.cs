/*
 * One tile in the donation grid. Populate draws what stays fixed, the price, the slots or the
 * locked look, while PopulateDynamic is called by the dialog after each change of the picks to
 * update count, colour and clickability. A click goes back to the dialog's DonateTroop, which owns
 * the picks.
 */
namespace Dravon;

public sealed partial class ModalTroopDonateDialog
{
    /// <summary>A troop to give, with its price and the room it takes; nearly black if the player has none.</summary>
    sealed class TroopPanel(ModalTroopDonateDialog owner, AttributeCardDefinition cardDef, bool owned)
        : CartelTroopCard(cardDef)
    {
        static readonly Colour ColourLimitReached = Colour.FromBytes(128, 128, 128);
        static readonly Colour ColourImageCardLocked = Colour.FromBytes(20, 20, 20);

        /// <summary>
        /// Stays default, with a null commodity, if the player lacks the troop, its level is 0 or
        /// it lists no cost. Only the first listed cost is used.
        /// </summary>
        public CommodityAmount Cost { get; } =
            owned && cardDef.Level > 0 ? cardDef.GetTroopDonateCosts().FirstOrDefault() : default;

        bool IsLocked => Cost.Commodity == null;

        public void PopulateDynamic(int freeSlots, int picked)
        {
            // A locked tile keeps the look that Populate gave it and gets no click handlers here.
            if (IsLocked)
                return;

            // A troop of 5 slots fits into 5 free slots but not into 4. The dialog passes 0 once
            // the donation limit is reached, which greys every troop that takes room.
            var fits = freeSlots >= CardDef.TroopSlots;
            var colour = fits ? Colour.White : ColourLimitReached;
            Tile.Need<UITextBlock>("TextBlock: Count").Text =
                picked < 1 ? "" : $"x{MenuMode_Helpers.FormatNumber(picked)}";
            Tile.Need<UIImage>("Image: Overlay").VertexColour = colour;
            Tile.Need<UITextBlock>("TextBlock: Overlay").FontColour = colour;
            Tint(colour);
            if (fits)
                Button.InstallEventHandlers();
            else
                Button.RemoveEventHandlers();
        }

        protected override void Populate()
        {
            var (coin, caption) = (Tile.Need<UIImage>("Image: Overlay"), Tile.Need<UITextBlock>("TextBlock: Overlay"));
            coin.SetShown(!IsLocked);
            Tile.Need<UIElement>("Grid: Rank").SetShown(!IsLocked);
            Tile.Need<UIElement>("Grid: Housing Space").SetShown(!IsLocked);
            Tile.Need<UIBorder>("Border: Shade").SetDrawn(IsLocked);
            // Nothing below applies to a locked troop, as it has no price; its caption says so in
            // place of the amount.
            if (IsLocked)
            {
                caption.Text = TextManager.Msg("TROOPS_Donate_Panel_Locked");
                Tint(ColourImageCardLocked);
                return;
            }

            coin.AtlasSprite = Cost.Commodity;
            caption.Text = MenuMode_Helpers.FormatNumber(Cost.Amount);
            Tile.Need<UITextBlock>("TextBlock: Housing Space").Text = MenuMode_Helpers.FormatNumber(CardDef.TroopSlots);
        }

        protected override void OnClick() => owner.DonateTroop(this);

        void Tint(Colour colour) => Tile.Need<UIImage>("Image: Card").VertexColour = colour;
    }
}
