namespace Dravon;

/// <summary>Where each attribute stands on the charts of the captain's skills and of the base's research.</summary>
public sealed class AttributeLayoutManager : MonoSingletonAuto<AttributeLayoutManager>
{
    const int HeroTree = 1, BaseTree = 2;

    public List<Item> HeroLayoutItems { get; private set; } = [];

    public List<Item> BaseLayoutItems { get; private set; } = [];

    public int EnumerateData() => 1;

    /// <summary>Needs the card definitions.</summary>
    public void LoadData() =>
        ServerDataManager.Instance.RequestRecords<DataList<Item>>("AttributeCardsLayout.JSON", Load);

    void Load(DataList<Item> file)
    {
        Array.ForEach(file.Data, item => item.CacheData());
        HeroLayoutItems = [.. file.Data.Where(item => item.Tree == HeroTree)];
        BaseLayoutItems = [.. file.Data.Where(item => item.Tree == BaseTree)];
    }

    /// <summary>One attribute on a chart.</summary>
    public sealed class Item
    {
        /// <summary>Without a level.</summary>
        public string FriendlyID = "";

        public uint Row, Column;

        /// <summary>The lines that are drawn to earlier and to later entries.</summary>
        public int[] LinkBack = [], LinkForward = [];

        public int Tree;

        /// <summary>The level of it that the entries after it require; 0 for none.</summary>
        public uint LinkForwardLevel;

        /// <summary>0 if its levels do not lead to an end.</summary>
        public int MaxLevel;

        public bool IsUnlocked;

        static CardDefinitionManager Definitions => CardDefinitionManager.Instance;

        public void CacheData()
        {
            ResolveMaxLevel();
            ResolveLinkForwardLevel();
        }

        public void ResolveMaxLevel()
        {
            // A chain that is longer than there are attributes runs in a circle.
            var level = GetBaseCardDef(0);
            for (var left = Definitions.CardDefinitions<AttributeCardDefinition>().Count; left > 0; left--)
            {
                if (string.IsNullOrEmpty(level?.LevelUpID))
                    break;
                level = Definitions.CardDefinition<AttributeCardDefinition>(level.LevelUpID);
            }

            MaxLevel = level is { LevelUpID: null or "" } ? level.Level : 0;
        }

        public void ResolveLinkForwardLevel()
        {
            LinkForwardLevel = 0;
            if (LinkForward.Length == 0)
                return;

            var requirement = Definitions.CardDefinitions<AttributeCardDefinition>()
                .SelectMany(other => other.CreateRequirement is { Length: >= 2 } required ? required : [])
                .FirstOrDefault(required => required.HasPrefix(FriendlyID) && required.Contains('_'));
            if (uint.TryParse(requirement?.Split('_')[1], out var level))
                LinkForwardLevel = level;
        }

        /// <returns>Null until the player has begun to research it.</returns>
        public MetaCard? GetCard() => ProfileManager.Instance.GetCards().Find(card => card.FID.HasPrefix(FriendlyID));

        /// <summary>The level that the player has.</summary>
        /// <param name="orBaseCard">Level 0 stands in for an attribute that the player does not have.</param>
        public AttributeCardDefinition? GetCardDef(bool orBaseCard)
        {
            if (GetCard() is { } card)
                return Definitions.CardDefinition<AttributeCardDefinition>(card.FID);

            return orBaseCard ? GetBaseCardDef(0) : null;
        }

        public AttributeCardDefinition? GetBaseCardDef(int level) =>
            Definitions.CardDefinition<AttributeCardDefinition>($"{FriendlyID}_{level}");
    }
}
