/*
 * Tells the upgrade dialog what to show for one card: title, description, stat rows, a model or a
 * figure, and an alert if a building is lacking. InvokeDialog stores the payload and works out
 * alertText before it calls the base, because the base fills the dialog through the overrides
 * here. The payload's StatFilter picks the rows and the kind of likeness. A text in alertText also
 * makes the card count as not upgradable, and OnCardsChanged keeps it up to date.
 */
namespace Dravon;

/// <summary>One troop or machine that can be researched: its figures, and what its next level adds.</summary>
public sealed partial class ModalTroopInfoDialog : ModalUpgradeDialogBase
{
    /// <summary>
    /// Used when no building definition has the card's model as its icon.
    /// </summary>
    const float DefaultModelScale = 180;

    Payload payLoadData = null!;

    /// <summary>Empty unless a building stands in the way.</summary>
    string alertText = "";

    static CardDefinitionManager Definitions => CardDefinitionManager.Instance;

    AttributeCardDefinition CardDef => payLoadData.CardDef;

    /// <summary>
    /// Clearing monitorTimed matters when the card has an alert: the timed details are then not
    /// asked for, and a true value left from an earlier opening would make OnStep refresh and close
    /// the dialog.
    /// </summary>
    public override void InvokeDialog(PayloadBase payload, Action? onClose)
    {
        (payLoadData, monitorTimed) = ((Payload)payload, false);
        alertText = WorkOutAlert();
        base.InvokeDialog(payload, onClose);
    }

    /// <summary>The building that stood in the way may have been finished.</summary>
    protected override void OnCardsChanged()
    {
        // An unchanged text ends here, so other changes to the cards do not rebuild the dialog.
        if (WorkOutAlert() is var alert && alert == alertText)
            return;

        // Stored before Populate, which reads it through GetAlertText.
        alertText = alert;
        Populate();
    }

    protected override string GetTitle()
    {
        // The order of the cases matters: level 0 is an unlock even if no next level is named.
        // Level 3 with a next level puts 4 in the title, and without one it puts 3.
        var (key, level) = CardDef switch
        {
            { Level: 0 } => ("TROOPS_Info_Title_Unlock", 0),
            { LevelUpID: null or "" } => ("TROOPS_Info_Title_MaxLevel", CardDef.Level),
            _ => ("TROOPS_Info_Title_Upgrade", CardDef.Level + 1),
        };
        return TextManager.Msg(key, ("<LEVEL>", MenuMode_Helpers.FormatNumber(level)), ("<NAME>", CardDef.CardTitle()));
    }

    /// <summary>
    /// The caller takes either a key or a plain text, so a key without a message becomes null here
    /// and is not passed on as if it were the text.
    /// </summary>
    protected override string? GetTypeText() =>
        $"CDESC_{FriendlyIDs.Base(CardDef.FriendlyID)}" is var key && TextManager.GetHasMessage(key) ? key : null;

    protected override string GetAlertText() => alertText;

    protected override List<VariableDecorator> GetUpgradeVariables()
    {
        // One that is not researched yet shows its first level, and nothing to compare that with.
        var shown = CardDef.Level < 1 ? NextLevel(CardDef) ?? CardDef : CardDef;
        // Null for a card that is not owned, for one not yet researched and where no next level is
        // found; the rows then show no gain.
        var next = Card != null && CardDef.Level >= 1 ? NextLevel(shown) : null;
        var guns = shown.FriendlyID.HasPrefix(AttributeCardDefinition.Turrets);
        var place = shown.StandsIn(Profile.Rules);
        List<VariableDecorator> rows = [];

        // Turrets get no row for hit points. A card without a CardText passes the last test, since
        // null does not equal true.
        if (Lists("HP") && !guns && shown.CardText?.HasPrefix("CTITLE_Turret") != true)
            AddStat(0, "TROOPS_Info_Stat_HitPoints", "Icon_HP", level => level.GetHitPoints(place));

        if (Lists("ATK") && !guns)
        {
            // The colour is not needed. The element's icon is used only if the payload asks for
            // attack types.
            MenuMode_Helpers.GetDamageSpriteAndColour(shown.GetAttackType(), out var element, out _);
            AddStat(
                1, "TROOPS_Info_Stat_Attack", payLoadData.ShowAttackTypes ? element : "Icon_ATK",
                level => level.GetDamagePerSecond(place));
        }

        // A level without costs yields an amount with no commodity, which fails the pattern, so
        // the row is left out.
        if (Lists("TRN") && TrainingCost(shown) is { Commodity: { } goods })
            AddStat(2, "TROOPS_Info_Stat_TrainingCost", goods, level => TrainingCost(level).Amount, isPrice: true);

        if (Lists("HSE"))
            AddStat(3, "TROOPS_Info_Stat_HousingCost", "Icon_HousingSpace", level => level.TroopSlots);

        // Read from CardDef and not from shown: for a card at level 0, shown may already be the
        // first level, whose reward belongs to the step after it.
        var rewards = CommodityLists.MergeCommoditiesMap(CardDef.LevelUpReward);
        if (Lists("XP") && rewards.TryGetValue(Commodities.XP, out var xp))
        {
            // The reward comes with the upgrade, so the value stays blank and the amount, with the
            // boost applied, stands where the other rows have their gain.
            rows.Add(new(
                4, TextManager.Msg("TROOPS_Info_Stat_Experience"), Commodities.XP, () => "",
                () => MenuMode_Helpers.FormatNumber(Profile.Rules.ModifyDown(xp, Stats.XPBoost))));
        }

        return rows;

        // Adds a row with the present figure and the difference to the next level: 120 now and 150
        // next gives 120 with a gain of 30. Without a next level the figure is compared with
        // itself, and a difference of 0 leaves the gain out.
        void AddStat(int order, string key, string icon, Func<AttributeCardDefinition, int> figure, bool isPrice = false)
        {
            var (value, gain) = (figure(shown), figure(next ?? shown) - figure(shown));
            rows.Add(new(
                order, TextManager.Msg(key), icon, () => MenuMode_Helpers.FormatNumber(value),
                gain == 0 ? null : () => MenuMode_Helpers.FormatNumber(gain), isPrice));
        }
    }

    protected override string? GetModelPath(out float modelScale)
    {
        if (!Lists("MDL"))
            return base.GetModelPath(out modelScale);

        // The size is taken from the first building that uses the same model as its icon.
        modelScale = Definitions.CardDefinitions<BuildingCardDefinition>()
            .FirstOrDefault(building => building.IconAssetKey() == CardDef.CardModel)
            ?.ModelSize ?? DefaultModelScale;
        return CardDef.CardModel;
    }

    protected override bool GetCharacterViewerSetup(
        out string skinID, out string skinColour, out string weaponID, out float weaponIndex, out float weaponPose)
    {
        if (!Lists("CHR"))
            return base.GetCharacterViewerSetup(
                out skinID, out skinColour, out weaponID, out weaponIndex, out weaponPose);

        CardDef.GetTroopUIModel(out skinID, out weaponID);
        skinColour = $"skinColour{CardDef.GetAttackType()}";
        // A weapon that is not in the database counts as index 0.
        weaponIndex = WeaponDatabase.GetWeaponByID(weaponID)?.GetWeaponAnimIndex() ?? 0;
        weaponPose = 1;
        // The first entry that begins with the skin and the weapon index, and that can be parsed,
        // sets the pose: for skin "a" and index 2 it begins with "a_2". If there is none, the pose
        // stays 1.
        foreach (var entry in MetaConstsManager.MetaConsts.TroopForcePose)
        {
            if (entry.HasPrefix($"{skinID}_{(int)weaponIndex}") && Pairs.TryParse(entry, out _, out var pose))
            {
                weaponPose = pose;
                break;
            }
        }

        return true;
    }

    static AttributeCardDefinition? NextLevel(AttributeCardDefinition level) =>
        Definitions.CardDefinition<AttributeCardDefinition>(level.LevelUpID);

    static CommodityAmount TrainingCost(AttributeCardDefinition level) =>
        level.Costs.FirstOrDefault();

    /// <summary>
    /// The building comes as a prefix of an id, so underscores at its ends are cut off before its
    /// title is looked up.
    /// </summary>
    static string Alert(string key, string building, int level) => TextManager.Msg(
        key, ("<LEVEL>", MenuMode_Helpers.FormatNumber(level)),
        ("<NAME>", CardDefinitionManager.TitleOf(building.Trim('_'))));

    bool Lists(string stat) => payLoadData.StatFilter.Contains(stat);

    /// <summary>
    /// Returns the text for the building that is lacking, or an empty string. An owned card is
    /// checked for the needs of its upgrade, any other for the building level that brings it.
    /// </summary>
    string WorkOutAlert()
    {
        if (Card != null)
        {
            // The pattern matches only if there is a requirement; null falls through to the empty
            // text.
            return CardDef.UnmetRequirement(ProfileManager.Instance.Rules) is var (building, level)
                ? Alert("TROOPS_Info_AlertText_RequirementUpgrade", building, level)
                : "";
        }

        // A level of 0 or less gives no alert.
        return AttributeCardDefinition.BroughtAt(FriendlyIDs.Base(CardDef.FriendlyID), payLoadData.UnlockBuildingFIDPrefix)
                is > 0 and var unlockLevel
            ? Alert("TROOPS_Info_AlertText_RequirementUnlock", payLoadData.UnlockBuildingFIDPrefix, unlockLevel)
            : "";
    }

    /// <summary>The card to show, and what its building says about all of its cards.</summary>
    public sealed class Payload : PayloadBase
    {
        public required AttributeCardDefinition CardDef { get; init; }

        /// <summary>
        /// Serves twice in the alert: to find the level at which the card is brought, and to name
        /// the building.
        /// </summary>
        public string UnlockBuildingFIDPrefix { get; init; } = "";

        /// <summary>All that the same building researches.</summary>
        public string[] CardFilter { get; init; } = [];

        /// <summary>The rows "HP", "ATK", "TRN", "HSE" and "XP"; "MDL" for a model, "CHR" for a figure.</summary>
        public string[] StatFilter { get; init; } = [];

        public bool ShowAttackTypes { get; init; } = true;
    }
}
