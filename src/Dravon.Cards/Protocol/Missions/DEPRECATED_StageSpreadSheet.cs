namespace Dravon.Cards;

/// <summary>A stage as it was described before missions came as rows.</summary>
public class DEPRECATED_StageSpreadSheet
{
    public string? FamiliarName, Description, Type, Difficulty, RulesOverride;
    public string[]? EntryCriteria, EntryConsume;
    public int TimeLimit;
    public string[]? TargetParam, CompletionString, FailureString, Rewards, ReplayRewards;
    public string? BoxRewards;
    public int BoxCap, CashCap, PlayCap, WinCap, BossHealth;
    public int[]? MaxEnemiesPerActionStage;
    public string? MissionLocation;

    /// <summary>Each list holds the pieces of one long text.</summary>
    public string[]? ActionStages, StageFlow, EnemyDecks, DestructionDecks;

    public string[]? TimeOverrides, TextOverrides, DeckOverrides, StageEnemies;
    public string? UserData;

    public static implicit operator DEPRECATED_StageSpreadSheet(string wire) =>
        Json.Read<DEPRECATED_StageSpreadSheet>(((MetaUTF8String)wire).Text);
}
