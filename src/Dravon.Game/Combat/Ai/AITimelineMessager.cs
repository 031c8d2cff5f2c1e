namespace Dravon;

/// <summary>Lets a timeline speak to the squad and to the defenders of the building under attack.</summary>
public sealed class AITimelineMessager : TimelineEventGameBase
{
    public string MessageString = "";

    public override void FireEvent(TimelineEventCallbackData record)
    {
        var building = DravonGameController.Instance.GetActiveBuilding(true);
        foreach (var brain in AIBrainManager.Instance.BrainList.ToArray())
        {
            if (building == null || brain.OwnerBuilding == null || brain.OwnerBuilding == building)
                brain.OnAnimEvent_AIBrainHandler_string(MessageString);
        }
    }
}
