namespace Dravon;

/// <summary>A guard with a jetpack drops from the sky and hovers beside his post. He loses the pack when he falls.</summary>
public sealed class AIAction_FlyCharacterMove : AIAction_HeliAssaultMove
{
    const float InitialHeightMin = 10, InitialHeightMax = 12.5f;
    const float MostAside = 3;
    const int PlacesToCompare = 6;

    /// <summary>Without it he hovers level with his post.</summary>
    public bool Useflyheights;

    public float FlyHeightMin, FlyHeightMax;

    float myFlyHeight;
    bool audioStarted, droppedEquipment;

    public override string ActionTokenName => "FlyCharacterMove";

    public override void InitialiseAction()
    {
        (myFlyHeight, BobTimer, droppedEquipment) = (GetNewFlyHeight(), Rng.Range(0f, 100), false);
        Craft.Position = Node.Position + Vector3.Up * Rng.Range(InitialHeightMin, InitialHeightMax);
        GetNewPoint(bRandomise: false);
    }

    public override void PostWeaponAdd()
    {
        OwnerBrain.SetAnimController_Raw("ENEMY_FLYING");
        OwnerBrain.ListenToIKProxy(); // it came with the controller, and without it he aims at nobody
        OwnerBrain.OwnerChar.Alive?.SetEquipmentLayer((int)Layers.User_Bullet_PassThrough);
    }

    public override int EvaluateWeight()
    {
        if (!OwnerBrain.IsDead)
            return ActionWeights.BACKGROUND;

        DropEquipment();
        return 0;
    }

    public override void BrainAwakeUpdate()
    {
        Show();
        if (!audioStarted)
            Audio.Post("Veh/Jetpack", OwnerBrain.Host);
        audioStarted = true;

        if (DoLaunch)
        {
            MoveTowardsTarget(bUseSpring: false);
        }
        else
        {
            if (FirstUpdate)
            {
                FirstUpdate = false;
                InitSpring();
                UpdateBob();
            }

            MoveTowardsTarget(UseMoveSpring);
            UpdatePitchAndBanking();
        }

        OwnerBrain.SetCameraFocusPosition(Craft.Position with { Y = Node.Position.Y });
    }

    public override bool ActionProcessHit(HitInfo hitInfo) => false;

    public override string ActionStatus() => $"{base.ActionStatus()}\nLaunch?{DoLaunch}";

    public float GetNewFlyHeight() => Useflyheights ? Rng.Range(FlyHeightMin, FlyHeightMax) : 0;

    public void DropEquipment()
    {
        if (droppedEquipment)
            return;

        droppedEquipment = true;
        OwnerBrain.OwnerChar.Alive?.DropAllEquipment(destroyDelay: 4);
        Audio.Post("Veh/Jetpack", OwnerBrain.Host, AudioAction.Stop);
    }

    protected override void GetNewPoint(bool bRandomise)
    {
        // Of some places by chance the one with the most room: fliers who overlap look like one.
        var (goal, mostRoom) = (Craft.Position, -1f);
        for (var i = 0; i < PlacesToCompare; i++)
        {
            var place = Node.Position + Vector3.Up * myFlyHeight + Node.Right * Rng.Range(-MostAside, MostAside);
            if (RoomAround(place) is var room && room > mostRoom)
                (goal, mostRoom) = (place, room);
        }

        HeadFor(goal);
        if (bRandomise)
            DoLaunch = false;
        else
            InitSpring();
    }

    float RoomAround(Vector3 place)
    {
        var room = float.MaxValue;
        foreach (var brain in AIBrainManager.Instance.BrainList)
        {
            if (brain != OwnerBrain && !brain.IsDead
                && brain.FindAIAction("flymove") is AIAction_FlyCharacterMove other)
                room = MathF.Min(room, Vector3.Distance(place, other.Goal));
        }

        return room;
    }
}
