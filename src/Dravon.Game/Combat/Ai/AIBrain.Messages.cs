namespace Dravon;

// What a brain passes on to its actions.
public sealed partial class AIBrain
{
    /// <summary>The numbers that clip events carry.</summary>
    public enum AnimEventActions
    {
        BASE = 1000,
        ATTACK_GRENADE,
        SUMMON,
        INTRO_HITTABLE_REDUNDANT,
        ATTACK_MELEE,
        OPEN_DOOR,
        FACE_TARGET,
        INTRO_HITREACT_OFF = 1100,
        INTRO_HITREACT_ON,
    }

    /// <summary>A hit on a defender also wears down the building that it defends.</summary>
    public void HitBrain(HitInfo hit)
    {
        for (var i = 0; i < actionListValues.Count; i++)
        {
            if (actionListValues[i].ActionProcessHit(hit))
                break;
        }

        if (EnemyLoyalty != EnemyTargetManager.Loyalty.Defender)
            return;

        if (OwnerBuilding == null)
            OwnerBuilding = DravonGameController.Instance.GetActiveBuilding(true);
        else if (HUD_DebugOptions.Instance.Alive is not { InfiniteKillCoverPoint: true })
            OwnerBuilding.TryApplyDamage(hit, applyToDestructibles: false, spawnHitFX: false);
    }

    public void UserEvent(string id, object? data)
    {
        for (var i = 0; i < ActionList.Count; i++)
            ActionList.GetAt(i).Value.UserEvent(id, data);
    }

    public void OnNewCoverPoint(BuildingController building) =>
        Tell(building, static (action, building) => action.OnNewCoverPoint(building));

    public void Message_LocationReached()
    {
        if (MoveToPointIndex < Points.Count)
            Points[MoveToPointIndex].Get<AIPathNode>().Alive?.PathNodeReached(Host);
        Tell(AtFinalPathNode(), static (action, last) => action.Message_LocationReached(last));
    }

    public void Message_NewLocationSet() => Tell(this, static (action, _) => action.Message_NewLocationSet());

    /// <summary>Hides the character: it is for one of its actions to bring it on.</summary>
    public void PostWeaponAdd()
    {
        SetRender(bRender: false, bForce: true);
        Tell(this, static (action, _) => action.PostWeaponAdd());
        if (MapEditorManager.LayoutEditorOpen)
            SetOwnerBuilding(fallbackToActiveBuilding: false);
    }

    /// <param name="textOrNumber">Whatever the clip's event carries.</param>
    [Callable]
    public void OnAnimEvent_AIBrainHandler(object? textOrNumber)
    {
        if (textOrNumber is string { Length: > 0 } text)
            OnAnimEvent_AIBrainHandler_string(text);
        else
            OnAnimEvent_AIBrainHandler_int(textOrNumber as int? ?? 0);
    }

    [Callable]
    public void OnAnimEvent_AIBrainHandler_string(string text) =>
        Tell(text, static (action, text) => action.OnAnimEvent_AIBrainHandler(text));

    [Callable]
    public void OnAnimEvent_AIBrainHandler_int(int number) =>
        Tell(number, static (action, number) => action.OnAnimEvent_AIBrainHandler(number));

    [Callable]
    public void AnimEventPlaySound(string eventName) => Audio.Post(eventName, Host);

    [Callable]
    public void OnAnimEvent_HitReset() => OwnerAnim.Alive?.SetFloat(AIBrainManager.AnimID_Hit, 0);

    void Tell<T>(T news, Action<AIAction, T> tell)
    {
        for (var i = 0; i < actionListValues.Count; i++)
            tell(actionListValues[i], news);
    }
}
