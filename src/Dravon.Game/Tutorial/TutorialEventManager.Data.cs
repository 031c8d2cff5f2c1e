namespace Dravon;

public sealed partial class TutorialEventManager
{
    Dictionary<string, TutorialData> tutorialDataMap = [];

    /// <summary>In the order of the file.</summary>
    public IReadOnlyList<TutorialData> TutorialSteps { get; private set; } = [];

    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestRecords<ListTutorialData>("TutorialData.JSON", file =>
        (TutorialSteps, tutorialDataMap) = (file.Data, file.LastBy(step => step.FriendlyID)));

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

        /// <summary>For a mission: its id, then how much stronger the squad is in each stage.</summary>
        public string[] Data = [];
    }

    sealed class ListTutorialData : DataList<TutorialData>;
}
