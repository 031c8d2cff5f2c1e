using static Dravon.AIAction.ActionWeights;
using MarkerStatus = Dravon.PVPEnemyTriggerMarker.MarkerStatus;
using TargetType = Dravon.TargetMarker.TargetType;

namespace Dravon.Game.Tests;

public sealed class BrainTests : CoreTest
{
    readonly List<string> heard = [];

    AIBrain Brain(params int[] weights)
    {
        var brain = new SceneObject("Guard", typeof(EnemyBaseController)).Add<AIBrain>();
        brain.SetupOwnerInfo();
        foreach (var (index, weight) in weights.Index())
        {
            var action = new Scripted($"{(char)('a' + index)}", heard) { Weight = weight };
            brain.RegisterAIAction(action.ActionTokenName, action);
            action.InitialiseAction();
        }

        return brain;
    }

    static TargetMarker Marker(Vector3 position, TargetType type = TargetType.EnemyTroop)
    {
        var marker = new SceneObject("Marker").Add<TargetMarker>();
        (marker.Transform.Position, marker.Type) = (position, type);
        return marker;
    }

    [Theory]
    [InlineData("a:begin a:mode a:awake a:active b:awake", FIRE, FIRE)] // of equals, the first
    [InlineData("b:begin b:mode a:awake b:awake b:active a:begin a:mode", BACKGROUND, PATROL)]
    [InlineData("b:begin b:mode b:awake b:active", BACKGROUND, INTRO, FIRE)]
    [InlineData("c:begin c:mode c:awake c:active", BACKGROUND, DEATH, FORCE_ACTIVE)]
    [InlineData("", 0, NEVER, FORCE_REMOVE)]
    public void The_weights_decide_whose_hooks_run(string expected, params int[] weights)
    {
        Brain(weights);

        Loop.Step();

        Assert.Equal(expected, string.Join(' ', heard));
    }

    [Fact]
    public void An_action_stays_active_until_another_has_weight()
    {
        var brain = Brain(FIRE, 0);
        var (first, second) = ((Scripted)brain.ActionListValues[0], (Scripted)brain.ActionListValues[1]);
        Loop.Step();

        first.Weight = 0;
        Loop.Step();
        Assert.Same(first, brain.ActiveAction);

        second.Weight = PATROL;
        heard.Clear();
        Loop.Step();
        Assert.Equal(["b:begin", "a:end"], heard[..2]);
        Assert.Equal("[0] Scripted Logic 'Inactive'", first.ActionStatus());
    }

    [Fact]
    public void Real_presets_are_built_and_exchanged()
    {
        LocalData.Load();
        var brain = Brain();

        brain.SetAIActions("multiaction:aiActionsPresets=guard,runner");
        Loop.Step(10);
        Assert.Equal(("guard", EnemyTargetManager.Loyalty.Defender), (brain.ActiveMultiAction, brain.GetLoyalty()));
        Assert.Null(brain.FindAIAction("brain"));
        Assert.Null(brain.FindAIAction("patrol"));

        brain.SetMultiActionIndex(1, forceChange: false);
        Loop.Step(10);
        Assert.IsType<AIAction_Patrol>(brain.ActiveAction);

        brain.SetMultiActionIndex(2, forceChange: true);
        Assert.Equal("guard", brain.ActiveMultiAction);
        Assert.Empty(Logged.Problems);
    }

    [Fact]
    public void A_broken_string_is_logged_and_the_rest_of_it_works()
    {
        var brain = Brain();

        brain.SetAIActions("brain:loyalty=Pirate:enemyType=tank:damageModifier=a_ON.b_ON nonsense patrol:idleMin=soon");
        Loop.Step();

        Assert.Equal((AIBrain.EnemyType.Tank, " a_ON b_ON"), (brain.Type, brain.GetDamageModifierString()));
        Assert.IsType<AIAction_Patrol>(brain.ActiveAction);
        Assert.Equal(2, Logged.Problems.Count);
    }

    [Theory]
    [InlineData(0, true, true, 0)]
    [InlineData(1, true, true, 0)]
    [InlineData(3, false, false, 2)]
    [InlineData(3, false, true, 1)]
    public void Four_steps_along_a_path_never_leave_it(int points, bool random, bool loop, int index)
    {
        var brain = Brain();
        brain.SpawnNode = new SceneObject("Node") { Active = false }.Add<EnemyBrainSpawn>();
        brain.SpawnNode.PositionPoints =
            [.. Enumerable.Range(0, points).Select(_ => new SceneObject("Point").Transform)];

        for (var i = 0; i < 4; i++)
            brain.GetNextStandPos(random, loop);

        Assert.Equal(index, brain.MoveToPointIndex);
    }

    [Fact]
    public void Only_markers_in_reach_of_the_camera_are_active_and_a_touch_picks_the_one_near_it()
    {
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        var (left, right) = (Marker(new(-2, 0, 20)), Marker(new(2, 0, 20)));
        var (scenery, forced) =
            (Marker(new(0, 0, 20), TargetType.Environment), Marker(new(500, 0, 20), TargetType.Squad));
        forced.ForceIntoActiveList = true;
        Vector3[] outOfReach = [new(0, 0, 76), new(0, 0, -5), new(50, 0, 20)];
        Array.ForEach(outOfReach, position => Marker(position));
        Loop.Step();

        TargetMarkerManager.Instance.ProcessCoverPointActiveMarkers(camera);

        Assert.Equal([left, right, scenery, forced], TargetMarkerManager.Instance.ListActiveTM);
        Assert.Same(right, Pick(right.VScreenPos + new Vector3(20, 0, 0)));
        Assert.Null(Pick(scenery.VScreenPos));

        static TargetMarker? Pick(Vector3 touch) =>
            SquadAiming.GetBestTargetMarker(Vector3.Zero, touch, TargetType.EnemyTroop, TargetType.EnemyTroop, 0.95f);
    }

    [Fact]
    public void A_group_encloses_those_who_still_fight_and_the_squad_aims_at_one_of_them()
    {
        var (near, far) = (Defender(new(0, 0, 5)), Defender(new(0, 0, 15)));
        var member = Brain();
        Loop.Step(2);
        var group = EnemyTargetManager.Instance.GetEnemyTargetGroup(EnemyTargetManager.Loyalty.Defender)!;
        var both = group.GroupTargetID;
        Assert.Equal(new Vector3(0, 0.875f, 10), group.GroupTargetPos);

        near.OkToShoot = false;
        Loop.Step();
        member.SquadAiming.CheckForEnemyTargetChange(member.Host, EnemyTargetManager.Loyalty.Attacker);
        member.SquadAiming.UpdateAiming(member.Host, controlled: false);

        Assert.NotEqual(both, group.GroupTargetID);
        Assert.Equal(15, group.GroupTargetPos.Z);
        Assert.Equal(far.Transform.Position, member.SquadAiming.AimingCurrentPos);

        AIBrain Defender(Vector3 position)
        {
            var brain = Brain();
            brain.Host.Add<TargetMarker>();
            brain.SetAIActions("brain:loyalty=defender:enemyType=Heavy hit");
            brain.Transform.Position = position;
            return brain;
        }
    }

    [Fact]
    public void A_taken_trigger_marker_closes_those_behind_it_until_its_enemy_leaves()
    {
        var group = new SceneObject("Markers").Add<PVPEnemyTriggerMarkerGroup>();
        group.ViewCamera = new SceneObject("Camera").Add<Camera>();
        var row = Enumerable.Range(0, 7).Select(column =>
        {
            var marker = Child(group.Host, "Marker").Add<PVPEnemyTriggerMarker>();
            (marker.Row, marker.Col, marker.Transform.Position) =
                (0, column, new(column == 6 ? 90 : column - 3, 0, 30));
            marker.Serves = column == 1 ? PVPEnemyTriggerMarker.Usage.Melee : PVPEnemyTriggerMarker.Usage.Normal;
            return marker;
        }).ToArray();
        Loop.Step();
        var (first, second) = (Brain(), Brain());

        foreach (var brain in new[] { first, second })
        {
            brain.SetAIActions("intropvp:pvpPos=melee");
            brain.PostWeaponAdd();
        }

        Assert.Equal("0 [.]{X}{x}[.][.][.]{-}", PVPEnemyTriggerMarkerManager.Instance.GetRowString(0));
        Assert.True(second.IsRendering && second.OkToHitReact, "without a marker it comes on plainly");
        first.HandleRemoval();
        Assert.Equal(MarkerStatus.Available, row[2].Status);
    }

    [Theory]
    [InlineData(1, -1)]
    [InlineData(5, 1)]
    public void Who_patrols_at_a_marker_comes_in_from_the_side_on_which_it_lies(int column, int side)
    {
        var group = new SceneObject("Markers").Add<PVPEnemyTriggerMarkerGroup>();
        group.ViewCamera = new SceneObject("Camera").Add<Camera>();
        var marker = Child(group.Host, "Marker").Add<PVPEnemyTriggerMarker>();
        (marker.Row, marker.Col, marker.Transform.Position) = (0, column, new(column - 3, 0, 30));
        Loop.Step();
        var brain = Brain();
        brain.SpawnNode = new SceneObject("Node") { Active = false }.Add<EnemyBrainSpawn>();
        brain.SpawnNode.PositionPoints = [new SceneObject("Point").Transform];

        brain.SetAIActions("patrol:isPVP=true:setStartPos=false");
        brain.PostWeaponAdd();

        Assert.InRange(side * (brain.Transform.Position.X - marker.Transform.Position.X), 3, 5);
    }

    [Fact]
    public void An_entrance_opens_the_doors_near_it_once()
    {
        var (near, far) = (Door(new(0, 10, 2.99f)), Door(new(0, 0, 3)));
        var brain = Brain();
        brain.SetAIActions("intro");
        Loop.Step();

        brain.Host.Send("OnAnimEvent_AIBrainHandler", (int)AIBrain.AnimEventActions.OPEN_DOOR);
        Loop.Step();

        Assert.True(near.Time >= 2 && far.Time < 2);
        Assert.False(InteractManager.Instance.ProcessInteractMessage(Vector3.Zero));

        static TimelineController Door(Vector3 position) =>
            Packaged.Load<SceneObject>("Fight/Door.prefab")!.Copy(position, Quaternion.Identity)
                .Get<TimelineController>()!;
    }

    [Fact]
    public void A_spring_overshoots_unless_it_is_capped()
    {
        var (free, capped) = (new MovementSpring(), new MovementSpring());

        var way = Enumerable.Range(0, 3).Select(_ => MathF.Round(free.UpdateSpring(Vector3.UnitX * 10, 100).X, 2));

        Assert.Equal([6.75f, 15.02f, 19.07f], way);
        Assert.Equal(2, capped.UpdateSpring(Vector3.UnitX * 10, maxSpeed: 2).X, 0.001f);
    }

    sealed class Scripted(string token, List<string> heard) : AIAction
    {
        public int Weight;

        public override string ActionTokenName => token;

        public override void InitialiseAction()
        {
            base.InitialiseAction();
            LogicController.RegisterLogicMode(
                (int)AIBrainManager.ActionModes.Fire, _ => Say("begin"), () => Say("mode"), _ => Say("end"));
            SetPrimaryLogicMode(AIBrainManager.ActionModes.Fire);
        }

        public override int EvaluateWeight() => Weight;

        public override void BrainAwakeUpdate() => Say("awake");

        public override void BrainActiveUpdate() => Say("active");

        void Say(string what) => heard.Add($"{token}:{what}");
    }
}
