namespace Dravon;

// What the tile can stand for. Each of these replaces its whole look.
public sealed partial class XUIMiniSquadCard
{
    public enum Place { Free, ToClear, Locked }

    /// <summary>A card that is neither goods nor a squad member leaves the tile as it is.</summary>
    public void Populate(MetaCard? card, bool showRank = true, bool showATK = true, bool showPrestige = true)
    {
        var definition = string.IsNullOrEmpty(card?.FID) ? null : Definitions.CardDefinition(card.FID);
        if (card == null || definition == null)
            PopulateAsMystery();
        else if (definition is CommodityCardDefinition)
            PopulateForCommodityCard(card);
        else if (definition is SquadCardDefinition)
            PopulateForSquadCard(card, showRank, showATK, showPrestige);

        ApplyScale();
    }

    public void PopulateFromMetaID(MetaID internalID) => Populate(internalID, showRank: true, showATK: true);

    public void Populate(MetaID internalID, bool showRank, bool showATK) =>
        Populate(ProfileManager.Instance.FindCard(internalID), showRank, showATK);

    /// <param name="friendlyID">Goods may bring their amount: "commodityGold:250".</param>
    public void Populate(string friendlyID, bool showRank, bool showATK)
    {
        if (!PopulateIfVIP(friendlyID))
            Populate(Definitions.DummyCardFromFriendlyID(friendlyID), showRank, showATK);
    }

    public void Populate(string friendlyID, int prestigeLevel, int generalStar)
    {
        if (PopulateIfVIP(friendlyID))
            return;

        var card = Definitions.DummyCardFromFriendlyID(friendlyID);
        card?.PrestigeLevel = prestigeLevel;
        if (generalStar > 0)
            card?.Buffs = new int[generalStar];

        Populate(card);
    }

    public void Populate(FriendlyIDData cardData, bool showRank, bool showATK) =>
        Populate(cardData, id => Populate(id, showRank, showATK));

    public void Populate(FriendlyIDData cardData, int prestigeLevel, int generalStar) =>
        Populate(cardData, id => Populate(id, prestigeLevel, generalStar));

    public void PopulateForSquadCard(MetaCard card, bool showRank = true, bool showATK = true, bool showPrestige = true)
    {
        var stats = SquadCardDefinition.GetUIStats(card);
        MenuMode_Helpers.GetDamageSpriteAndColour(stats.Colour, out _, out var colour);
        Begin(card, stats.Icon, colour, ColourCardBkgndDefault, Definitions.GetRarity(card.FID, CardRarity.Common));
        uiImageElement.Alive?.ShowElement(stats.Colour);
        (cardRank, attackType) = (stats.Rank, stats.Colour);

        if (showRank)
            ShowRank(forceVisible: true);

        ShowXP();
        if (showPrestige && card.PrestigeLevel > 0)
            ShowPrestige(card.PrestigeLevel);

        if (NotifyIcon_Squad.GetIsNewCard(card))
            ShowNew();
    }

    public void PopulateForCommodityCard(MetaCard card)
    {
        if (Definitions.CardDefinition<CommodityCardDefinition>(card.FID) is not { } goods)
            return;

        Begin(card, goods.CardIcon ?? "", goods.ExtractColour(), ColourCardBkgndCommodity);
        ShowOverlay(OverlayType.Commodity, MenuMode_Helpers.FormatNumber(card.Value));
    }

    /// <summary>Stands for any member of that rarity.</summary>
    public void PopulateAsRarityCard(CardRarity cardRarity, string cardCountAsText)
    {
        Begin(card: null, icon: "", Colour.White, ColourCardBkgndDefault, cardRarity);
        ShowPlaceholder(TextManager.Msg("MINISQUADCARD_Mystery_QuestionMark"), cardCountAsText);
        if (cardRarity != CardRarity.Unknown && cardCountAsText is "" or "1")
            ShowOverlay(OverlayType.Black, TextManager.Msg($"SQUAD_RarityBadge_{cardRarity}_Name"));
    }

    /// <summary>Stands for any member of that colour.</summary>
    public void PopulateAsColourCard(DamageElement cardColour, string cardCountAsText)
    {
        MenuMode_Helpers.GetDamageSpriteAndColour(cardColour, out _, out var colour);
        Begin(card: null, icon: "", colour, ColourCardBkgndDefault);
        uiImageElement.Alive?.ShowElement(cardColour);
        ShowMysteryImage();
        ShowPlaceholder(TextManager.Msg("MINISQUADCARD_Mystery_QuestionMark"), cardCountAsText);
    }

    public void PopulateAsVIPEntry(string friendlyID) => PopulateAsVIPCard(TextManager.Msg("commodityVIP"));

    public void PopulateAsVIPPoints(string? friendlyID)
    {
        if (Pairs.TryParse(friendlyID, out _, out var points))
            PopulateAsVIPCard(MenuMode_Helpers.FormatNumber(points));
        else
            PopulateAsMystery();
    }

    public void PopulateAsVIPCard(string overlayText)
    {
        Begin(card: null, icon: "", Colour.Black, ColourCardBkgndCommodity);
        if (uiImageCard != null)
        {
            uiImageCard.Type = UIImage.ImageType.Atlas;
            uiImageCard.AtlasSprite = "LargeButton_VIP";
            uiImageCard.SetDrawn(true);
        }

        ShowOverlay(OverlayType.Commodity, overlayText);
    }

    public void PopulateAsMystery()
    {
        Begin(card: null, icon: "", ColourBorderMystery, ColourCardBkgndMystery, CardRarity.Unknown);
        ShowMysteryImage();
        ShowImageMysteryText(TextManager.Msg("MINISQUADCARD_Mystery_QuestionMark"));
    }

    public void PopulateAsEmpty() => PopulateAsText(TextManager.Msg("MINISQUADCARD_Mystery_Empty"), Place.Free);

    /// <summary>Stands for a place without a card.</summary>
    public void PopulateAsText(string text, Place place)
    {
        Begin(card: null, icon: "", ColourBorderMystery, ColourCardBkgndMystery, CardRarity.Unknown);
        ShowMysteryImage();
        uiImageSign.Alive?.AtlasSprite = place switch
        {
            Place.Free => "ButtonIcon_Add",
            Place.ToClear => "Image_Close",
            Place.Locked => "Icon_Padlock",
        };
        Switch(uiImageSign, true);
        ShowOverlay(OverlayType.Empty, text);
    }

    /// <summary>Changes only the frame.</summary>
    public void PopulateForRarity(CardRarity cardRarity) =>
        uiBorderRarity.Alive?.AtlasSprite = $"MSCard_{cardRarity}_Main";

    void Populate(FriendlyIDData cardData, Action<string> populateNamed)
    {
        switch (cardData.Type)
        {
            case FriendlyIDData.CardType.Colour:
                PopulateAsColourCard(cardData.CardColour, cardData.CardCountAsString);
                break;
            case FriendlyIDData.CardType.Rarity:
                PopulateAsRarityCard(cardData.CardRarity, cardData.CardCountAsString);
                break;
            case FriendlyIDData.CardType.Friendly:
                populateNamed(cardData.CardID);
                if (cardData.CardCount < 0)
                    ShowCountOverlay(cardData.CardCountAsString, onlySquadCards: true);
                else
                    ShowCountOverlay(cardData.CardCount, onlySquadCards: true);
                break;
            default:
                PopulateAsMystery();
                break;
        }
    }

    bool PopulateIfVIP(string friendlyID)
    {
        if (Begins(StoreRule.Receipts))
            PopulateAsVIPEntry(friendlyID);
        else if (Begins(MiscCards.VIP) || Begins(Commodities.VIP))
            PopulateAsVIPPoints(friendlyID);
        else
            return false;

        return true;

        bool Begins(string prefix) => friendlyID.StartsWith(prefix, StringComparison.Ordinal);
    }

    void ShowPlaceholder(string sign, string count)
    {
        disableShowAsGreyedOut = true;
        ShowImageMysteryText(sign);
        ShowOverlay(OverlayType.Black, $"x{count}");
    }

    /// <summary>Leaves a bare tile in these colours, with nothing of what it showed before.</summary>
    void Begin(MetaCard? card, string icon, Colour border, Colour background, CardRarity rarity = CardRarity.Common)
    {
        if (icon != cardIcon || icon.Length == 0)
        {
            imageLoader.CleanUp();
            uiImageCard.Alive?.SetDrawn(false);
        }

        (metaCard, cardIcon, cardRank) = (card, icon, -1);
        (borderColour, backgroundColour, disableShowAsGreyedOut) = (border, background, false);
        SetGreyedOut(false);
        PopulateForRarity(rarity);
        HideDetails();
        ApplyScale();
        if (autoLoadImage && icon.Length > 0)
            imageLoader.LoadFromPath(icon);
    }

    void HideDetails()
    {
        HideIconRank();
        uiImageElement.Alive?.SetDrawn(false);
        HideOverlay();
        HidePrestige();
        HideXP();
        HideImageText();
        HideNew();
        HideMysteryImage();
        Switch(uiImageSign, false);
        HideStat();
    }
}
