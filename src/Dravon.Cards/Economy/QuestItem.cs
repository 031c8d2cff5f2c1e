namespace Dravon.Cards;

/// <summary>One goal of the chain of quests.</summary>
public sealed class QuestItem
{
    public const string FileName = "Quests.JSON";

    /// <summary>The card whose collection holds the ids of the quests that have paid.</summary>
    public const string Logbook = "miscQuest";

    public string UID = "";

    /// <summary>The condition under which it is shown; empty for always.</summary>
    public string Visibility = "";

    /// <summary>The condition that completes it.</summary>
    public string Criteria = "";

    public string[] Reward = [];

    /// <summary>Where its button takes the player while it is open.</summary>
    public string[] Helper = [];

    /// <summary>The platform's achievement that comes with it, if any.</summary>
    public string Achievement = "";
}
