namespace Dravon;

public sealed partial class TutorialEventManager
{
    readonly Dictionary<string, TutorialData> tutorialDataMap = [];

    /// <summary>In the order of the file.</summary>
    public IReadOnlyList<TutorialData> TutorialSteps { get; private set; } = [];

    public int EnumerateData() => 1;

    public void LoadData() =>
        ServerDataManager.Instance.RequestRecords<ListTutorialData>("TutorialData.JSON", file => Load(file.Data));

    /// <summary>Of two steps with one id the later holds.</summary>
    public void Load(IReadOnlyList<TutorialData> steps)
    {
        TutorialSteps = steps;
        foreach (var step in steps)
            tutorialDataMap[step.FriendlyID] = step;
    }

    /// <summary>The step, whether it is active or not.</summary>
    public TutorialData? GetData(string id) => tutorialDataMap.GetValueOrDefault(id);

    /// <summary>One step of the tutorial.</summary>
    public sealed class TutorialData
    {
        /// <summary>The kinds of introduction that it is part of.</summary>
        public int[] OnBoardingSet = [];

        public string FriendlyID = "";

        /// <summary>The key under which it is marked as done; steps that share one are done together.</summary>
        public string ProfileID = "";

        /// <summary>All must hold for it to be active.</summary>
        public string[] Criteria = [];

        /// <summary>The same as one expression: lessons are asked for in every step.</summary>
        public string Condition => field ??= Cards.Criteria.AllOf(Criteria);

        /// <summary>For a mission: its id, then how much stronger the squad is in each stage.</summary>
        public string[] Data = [];

        /// <summary>The mission, building or member that it is about.</summary>
        public string? Target => Data is [{ Length: > 0 } first, ..] ? first : null;
    }

    sealed class ListTutorialData : DataList<TutorialData>;
}
