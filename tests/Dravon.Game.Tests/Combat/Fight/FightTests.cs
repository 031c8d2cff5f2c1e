using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>The squad and the guards in real raids.</summary>
public sealed class FightTests
{
    static EnemyBaseController Member => SquadController.Instance.GetActiveSquadMember()!;

    static Vector3 MemberInPicture => CameraManager.GetMainCamera()!.WorldToViewport(Member.Transform.Position);

    static List<EnemyBaseController> Guards =>
        EnemyManager.Instance.EnemyList.FindAll(figure => figure != null && figure.SpawnNode.Alive is EnemyProxySpawn);

    static PlayedGame AtTheFirstHut()
    {
        var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        Rng.Seed(1);
        game.StartMission("isle01");
        game.WaitForFight();
        return game;
    }

    /// <summary>Lays ground that hinders under the member.</summary>
    static SceneObject Cover(AISurfaceBehaviour.SurfaceBehaviourModifier hinders, float width)
    {
        var ground = new SceneObject("Ground") { Layer = (int)Layers.User_CarSurface };
        ground.Transform.Position = Member.Transform.Position;
        ground.Add<BoxCollider>().Size = new(width, 1, width);
        ground.Add<AISurfaceBehaviour>().Modifier = hinders;
        return ground;
    }

    /// <summary>Holds the squad's fire, and beats other guards until one with this action has come.</summary>
    static AIBrain Meet(PlayedGame game, string isle, string hut, string action)
    {
        Rng.Seed(1);
        game.StartMission(isle);
        game.Driver.Press(0.5f, 0.2f);
        game.WaitForFight();
        Member.GetWeaponProjectile()!.ForceDisabled = true;
        while (!game.WaitForFight().Name.HasPrefix(hut))
            game.WinFight();

        var building = game.WaitForFight();
        (building.Invulnerable, var health) = (true, building.GetCurrentHealth());
        EnemyBaseController? wanted = null;
        game.WaitUntil(
            () =>
            {
                building.SetHealth(health, health); // or it might fall with its guards before that one has come
                wanted = Guards.Find(guard => !guard.IsDead() && guard.AiBrain!.FindAIAction(action) != null);
                if (wanted == null)
                    Guards.Find(guard => !guard.IsDead()).Alive?.Hit(Removal());
                return wanted != null;
            },
            action);
        return wanted!.AiBrain!;
    }

    static HitInfo Removal() => new() { Damage = HitInfo.REMOVE_DAMAGE, Type = HitInfo.DamageType.RemoveHit };

    [Fact]
    public void A_raid_is_the_same_in_an_upright_and_in_a_wide_window()
    {
        var upright = Play(540, 960);

        Assert.Equal(upright, Play(1280, 720));
        Assert.Equal(upright, Play(2560, 1080));

        // At each stop the clock, the loot, and how far the pointer at either side of the window takes the member.
        static List<(string Time, string Gold, Vector3 Left, Vector3 Right)> Play(int width, int height)
        {
            using var game = PlayedGame.Start(
                PreparedPlayers.LessonsDone,
                options: new() { Content = [Repository.Content, Repository.Samples], PictureSize = (width, height) });
            game.StartMission("isle01");
            List<(string, string, Vector3, Vector3)> stops = [];
            do
            {
                game.WaitForFight();
                stops.Add((Counter("TimerText"), Counter("AmountGold"), RunTo(0), RunTo(1)));
            }
            while (game.WinFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase);
            return stops;

            static string Counter(string name) => HUD_UI2D.Registered!.Host.Need<UITextBlock>($"TextBlock:{name}").Text;

            Vector3 RunTo(float side)
            {
                game.Run($"press {side} 0.2\nwait 1\nrelease");
                return Vector3.Round(Member.Transform.Position * 10);
            }
        }
    }

    [Theory]
    [InlineData(540, 960)]
    [InlineData(1280, 720)]
    public void A_member_finds_the_guard_before_him_in_any_window(int width, int height)
    {
        using var game = PlayedGame.Start(
            PreparedPlayers.LessonsDone,
            options: new() { Content = [Repository.Content, Repository.Samples], PictureSize = (width, height) });
        game.StartMission("isle01");
        game.WaitForFight();
        TargetMarker? guard = null;
        game.WaitUntil(
            () => (guard = TargetMarkerManager.Instance.ListActiveTM
                .FirstOrDefault(marker => marker.Matches(AIAction_SquadFire2.Prey))) != null,
            "a guard");

        var before = Playfield.ShareOf(guard!.VScreenPos) with { Y = 0 };
        Assert.NotNull(AIAction_SquadFire2.GetBestTargetMarker(before, AIAction_SquadFire2.Prey, xTolerance: 0.01f));
    }

    [Fact]
    public void Every_fight_begins_with_a_volley()
    {
        using var game = AtTheFirstHut();
        game.Driver.Press(0.5f, 0.2f);
        do
        {
            game.WaitForFight();
            Member.GetWeaponProjectile()!.ForceDisabled = true;
            game.WaitUntil(() => ProjectileManager.Instance.EnemyProjectiles.Count > 0, "the first shot", 3);
        }
        while (game.WinFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase);
    }

    [Theory]
    [InlineData(0.12f, false, 2)] // creeps to where he has not been yet
    [InlineData(0.2f, false, 2)] // or back the way he came
    [InlineData(0.9f, true, 2)] // hardly faster than a stroll
    [InlineData(1.7f, false, 1)]
    [InlineData(2.6f, true, 1)] // a hand slows down before it turns
    [InlineData(3.7f, true, 2)] // and may be back before the shot arrives
    [InlineData(7.8f, true, 1)] // or shake
    public void Who_sways_is_foreseen_and_who_steps_aside_is_not(float pace, bool smoothly, int ahead)
    {
        using var game = AtTheFirstHut();
        Member.HealthComponent!.SetFullHealth(10_000, 10_000);
        List<(Vector3 Here, Vector3 Foreseen)> steps = [];
        game.Driver.Press(0.5f, 0.2f);
        for (var step = 0; step < 14 * Clock.Rate; step++)
        {
            var swing = MathF.Sin(pace * step / Clock.Rate);
            PointAt(0.5f + 0.25f * (smoothly ? swing : MathF.Asin(swing)));
            game.Loop.Step();
            steps.Add((Member.Transform.Position, Foreseen()));
        }

        var misses = steps[(8 * Clock.Rate)..].Zip(
            steps[((8 + ahead) * Clock.Rate)..], (then, now) => Vector3.Distance(then.Foreseen, now.Here));
        Assert.InRange(misses.Average(), 0, 1);

        PointAt(0.5f);
        game.Driver.Wait(12); // until they have forgotten the rest
        var stood = Member.Transform.Position;
        PointAt(0.8f);
        game.Driver.Wait(0.2f);
        Assert.InRange(Vector3.Distance(stood, Foreseen()), 0, Vector3.Distance(stood, Member.Transform.Position));

        static void PointAt(float x) => Input.SimulateMouse(new(x * Window.Width, 0.2f * Window.Height));

        Vector3 Foreseen() => Member.Transform.Position + AIBrainManager.Instance.WayAhead(ahead);
    }

    [Fact]
    public void Where_a_dodger_is_expected_lies_in_the_field()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer);
        Rng.Seed(1);
        game.StartMission("isle09"); // its first field lies askew to the world
        var front = Quaternion.Inverse(game.WaitForFight().SquadPositioner!.Transform.Rotation);
        Member.HealthComponent!.SetFullHealth(10_000, 10_000);
        game.Driver.Press(0.5f, 0.2f);
        List<(Vector3 Here, Vector3 Foreseen)> steps = [];
        for (var step = 0; step < 20 * Clock.Rate; step++)
        {
            if (step % (Clock.Rate / 2) == 0)
                game.Driver.Move(Rng.Range(0.35f, 0.65f), Rng.Range(0.05f, 0.4f), seconds: 0);
            game.Loop.Step();
            var here = Member.Transform.Position;
            steps.Add((front * here, front * (here + AIBrainManager.Instance.WayAhead(1.2f))));
        }

        var (least, most) = (steps.Select(step => step.Here).Aggregate(Vector3.Min) - new Vector3(0.5f),
            steps.Select(step => step.Here).Aggregate(Vector3.Max) + new Vector3(0.5f));
        var outside = steps.Count(step => Vector3.Clamp(step.Foreseen, least, most) != step.Foreseen);
        Assert.InRange(outside, 0, steps.Count / 50);
    }

    [Fact]
    public void A_hose_stays_on_whoever_stands_aside()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        Rng.Seed(1);
        game.StartMission("isle03");
        game.WaitForFight();
        Member.GetWeaponProjectile()!.ForceDisabled = true;
        Member.HealthComponent!.SetFullHealth(10_000, 10_000);
        game.Driver.Press(0.37f, 0.1f);
        game.Driver.Wait(1);

        var aside = 0f;
        for (var step = 0; step < 10 * Clock.Rate; step++)
        {
            game.Loop.Step();
            foreach (var gun in Guards.Select(guard => guard.GetWeaponProjectile()!))
            {
                if (gun.IsBulletPatternFiring())
                    aside = MathF.Max(aside, MathF.Abs(gun.Transform.ToLocal(Member.Transform.Position).Heading));
            }
        }

        Assert.InRange(aside, 1, 90);
    }

    [Fact]
    public void In_a_pause_the_guards_hold_their_aim()
    {
        using var game = AtTheFirstHut();
        Member.GetWeaponProjectile()!.ForceDisabled = true;
        game.Driver.Press(0.2f, 0.1f);
        game.Driver.Wait(4);
        PauseManager.PauseGame(true);
        game.Loop.Step();
        var aims = Guards.ConvertAll(guard => guard.GetWeaponProjectile()!.Transform)
            .ConvertAll(gun => (Gun: gun, Way: gun.Forward));

        game.Loop.Step(5);

        Assert.NotEmpty(aims);
        Assert.All(aims, aim => Assert.InRange(aim.Gun.Forward.AngleTo(aim.Way), 0, 10));
    }

    [Fact]
    public void A_warden_fires_a_fan_and_then_hides_behind_his_shield()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer, pictures: true);
        var warden = Meet(game, "isle06", "guard_coil", "shield");
        var shots = 0;
        warden.OwnerChar!.GetWeaponProjectile()!.OnCreateProjectile += (_, _) => shots++;

        game.WaitUntil(() => shots >= 3, "the fan", 10);
        game.Run("wait 0.3\nscreenshot fight-fan.png");
        game.WaitUntil(() => !warden.OkToDamage, "the shield", 5);
        game.Run("wait 0.3\nscreenshot fight-shield.png");
        var health = warden.OwnerChar.GetHealth();
        warden.OwnerChar.Hit(new HitInfo { Damage = 10 });

        Assert.Equal(health, warden.OwnerChar.GetHealth());
        game.WaitUntil(() => warden.OkToDamage, "the shield's end", 5);
    }

    [Fact]
    public void A_runner_fires_on_the_move()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer);
        var runner = Meet(game, "isle08", "guard_shed", "patrol");
        var moving = 0;
        runner.OwnerChar!.GetWeaponProjectile()!.OnCreateProjectile += (_, _) =>
            moving += runner.CurrentMoveSpeed > 0.5f ? 1 : 0;

        game.WaitUntil(() => moving > 0, "a shot on the move", 20);
    }

    [Fact]
    public void While_a_foreman_stands_each_beaten_guard_is_replaced_at_once()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer);
        var foreman = Meet(game, "isle08", "guard_shed", "subboss");
        game.Driver.Wait(1);

        Guards.First(guard => guard.AiBrain != foreman && !guard.IsDead()).Hit(Removal());

        game.WaitUntil(() => Guards.Count(guard => !guard.IsDead()) == 4, "the replacement", 3);
    }

    [Fact]
    public void The_chief_walks_to_and_fro_before_the_headquarters_and_fires_all_the_while()
    {
        using var game = AtTheFirstHut();
        game.Driver.Press(0.5f, 0.2f);
        while (!game.WaitForFight().Name.HasPrefix("hq"))
            game.WinFight();
        Member.GetWeaponProjectile()!.ForceDisabled = true;
        EnemyBaseController? chief = null;
        game.WaitUntil(
            () =>
            {
                var standing = EnemyManager.Instance.EnemyList.FindAll(figure => figure.Alive?.IsDead() == false);
                chief = standing.Find(figure => figure.SpawnNode.Alive?.Name == "Chief");
                standing.Find(figure => figure != chief && figure.SpawnNode.Alive?.Name.HasPrefix("Crew") == true)
                    .Alive?.Hit(Removal());
                return chief != null;
            },
            "the chief");
        var (moving, places) = (0, new HashSet<Vector3>());
        chief!.GetWeaponProjectile()!.OnCreateProjectile += (_, _) =>
            moving += chief.AiBrain!.CurrentMoveSpeed > 0.5f ? 1 : 0;

        game.WaitUntil(
            () =>
            {
                places.Add(chief.AiBrain!.VStandPos);
                return places.Count == 3 && moving > 0;
            },
            "all his places, and shots on the way", 20);
    }

    [Fact]
    public void In_smoke_the_member_holds_his_fire()
    {
        using var game = AtTheFirstHut();
        game.Driver.Press(0.05f, 0.2f);
        game.Driver.Wait(1);
        Cover(AISurfaceBehaviour.SurfaceBehaviourModifier.Smoke, width: 1);
        game.Driver.WaitFor("TextBlock:Ground"); // says why
        game.Driver.Wait(0.2f);
        var fired = MissionManager.Instance.Mission_shtf[0];

        game.Driver.Wait(1);
        Assert.Equal(fired, MissionManager.Instance.Mission_shtf[0]);

        game.Driver.Move(0.9f, 0.2f);
        game.WaitUntil(() => MissionManager.Instance.Mission_shtf[0] > fired, "fire outside the smoke", 1);
        game.Driver.WaitGone("TextBlock:Ground");
    }

    [Fact]
    public void However_much_a_member_has_run_shots_leave_his_gun_before_his_middle_by_which_a_player_aims()
    {
        using var game = AtTheFirstHut();
        SquadController.Instance.ChangeActiveSquadMember(1);
        var muzzle = Member.GetWeaponProjectile()!.WeaponTipLocator!.Transform;
        var onGun = muzzle.LocalPosition; // he has yet to fire
        Member.HealthComponent!.SetFullHealth(10_000, 10_000);
        game.Driver.Press(0.5f, 0.2f);
        for (var run = 0; run < 20; run++)
        {
            game.Driver.Move(run % 2 == 0 ? 0.2f : 0.5f, 0.2f);
            game.Driver.Wait(1);
        }

        Assert.Equal(MemberInPicture.X, CameraManager.GetMainCamera()!.WorldToViewport(muzzle.Position).X, 0.005f);
        var away = muzzle.Position - muzzle.Parent!.ToWorld(onGun);
        Assert.InRange(Vector3.Cross(away, Member.Transform.Right).Length(), 0, 0.05f);
    }

    [Fact]
    public void Grenades_break_the_drum_before_a_guard_and_go_off_beside_him()
    {
        using var game = PlayedGame.Start(player => PreparedPlayers.Raider(player, squadLevel: 1));
        Rng.Seed(1);
        game.StartMission("isle01");
        game.Driver.Press(0.02f, 0.2f);
        game.WaitForFight();
        var squad = SquadController.Instance;
        squad.ChangeActiveSquadMember(squad.GetSquad().FindIndex(member => member.AiBrain!.Element == DamageElement.YELLOW));
        game.Driver.Wait(2);

        var guard = Guards.Where(guard => !guard.IsDead()).MinBy(ShareAcross)!;
        game.Driver.Move(ShareAcross(guard) - 0.08f, 0.2f);
        game.WaitUntil(() => MissionManager.Instance.Mission_dmgdt > 0, "a wound behind the drum", 8);

        static float ShareAcross(EnemyBaseController figure) =>
            Playfield.ShareOf(CameraManager.GetMainCamera()!.WorldToScreen(figure.Transform.Position)).X;
    }

    [Fact]
    public void Glue_holds_the_member_back_until_he_is_out_of_it()
    {
        using var game = AtTheFirstHut();
        game.Driver.Press(0.05f, 0.2f);
        game.Driver.Wait(1);
        var glue = Cover(AISurfaceBehaviour.SurfaceBehaviourModifier.Glue, width: 50);

        game.Driver.Move(0.9f, 0.2f, seconds: 0);
        game.Driver.Wait(0.5f);
        Assert.InRange(MemberInPicture.X, 0.1f, 0.5f);

        SceneObject.Destroy(glue);
        game.Driver.Wait(0.5f);
        Assert.Equal(0.9f, MemberInPicture.X, 0.04f);
    }

    [Fact]
    public void The_member_follows_the_mouse_within_his_band_and_time_slows_when_it_is_let_go()
    {
        using var game = AtTheFirstHut();
        game.Driver.Wait(0.5f);
        Assert.Equal(1, Clock.Scale); // not before the first touch

        game.Driver.Press(0.5f, 0.2f);
        foreach (var (pointer, expected) in new (Vector2, Vector2)[]
        {
            (new(0.2f, 0.1f), new(0.2f, 0.1f)), (new(0.8f, 0.35f), new(0.8f, 0.35f)),
            (new(0.5f, 0.9f), new(0.5f, 0.4f)), (new(1.5f, -0.02f), new(0.94f, 0.025f)),
        })
        {
            game.Driver.Move(pointer.X, pointer.Y);
            game.Driver.Wait(1);
            Assert.True(MemberInPicture.XY.Near(expected, 0.04f), $"{pointer}: he stands at {MemberInPicture}");
        }

        game.Driver.Release();
        game.Driver.Wait(0.3f);
        Assert.Equal(0.05f, Clock.Scale, 0.001f);
    }

    [Fact]
    public void When_a_member_falls_the_next_takes_his_place_is_spared_for_a_moment_and_draws_the_fire()
    {
        using var game = AtTheFirstHut();
        game.Driver.Press(0.3f, 0.3f);
        game.Driver.Wait(1);
        var (first, place) = (Member, Member.Transform.Position);

        first.Hit(Removal());
        game.WaitUntil(() => Member != first && Member.AiBrain!.IAmActive, "the next member", 3);

        Assert.True(Member.Transform.Position.Near(place, 0.1f));
        Assert.False(Member.AiBrain!.OkToDamage);
        game.Driver.Wait(2);
        Assert.True(Member.AiBrain.OkToDamage);
        Assert.False(first.Host.Active);
        Assert.Same(Member.Host, AIBrainManager.MainPlayer);

        CameraManager.Instance.ResetShake();
        Member.Hit(new HitInfo { Damage = 1 });
        Assert.True(CameraManager.Instance.HitShake.ShakeTimer > 0);
    }

    [Theory]
    [InlineData(1, 0)]
    [InlineData(1, 0, 1)]
    [InlineData(1, 2, 3)]
    public void However_quickly_members_are_called_one_is_left_in_the_field(params int[] slots)
    {
        using var game = AtTheFirstHut();
        game.Driver.Press(0.7f, 0.3f);
        game.Driver.Wait(1);

        foreach (var slot in slots)
        {
            SquadController.Instance.ChangeActiveSquadMember(slot);
            game.Loop.Step(3);
        }

        game.Driver.Wait(1.5f);
        Assert.Equal([Member], SquadController.Instance.GetSquad().Where(member => member.Host.Active));
        Assert.True(SquadController.Instance.GetSlowMoAllowed());
        Assert.True(MemberInPicture.XY.Near(new(0.7f, 0.3f), 0.04f), $"he stands at {MemberInPicture}");
    }

    [Fact]
    public void A_beaten_guard_falls_where_he_stood_blinks_and_is_gone()
    {
        using var game = AtTheFirstHut();
        var guard = Guards[0];
        var brain = guard.AiBrain!;

        guard.Hit(new HitInfo { Damage = guard.GetHealth() });
        game.Driver.Wait(0.2f);
        var place = guard.Transform.Position;
        Assert.Equal(Animator.Hash("Death"), brain.OwnerAnim!.Current().Name);
        game.WaitUntil(() => !brain.IsRendering, "the blinking", 3);

        Assert.True(guard.Transform.Position.Near(place, 0.01f));
        game.WaitUntil(() => brain == null, "the removal", 1);
        Assert.Null(guard.Host.Below<IKProxy>()); // or the body would call all the brains that it has ever had
    }

    [Fact]
    public void With_hold_to_fire_the_clip_empties_under_the_finger_and_refills_when_it_lifts()
    {
        using var game = AtTheFirstHut();
        Member.AiBrain!.SetAIActions("squadhit squadreload squadfire");
        Member.AiBrain.PostWeaponAdd();
        Member.RouteHandler!.RunOnActive = false;
        var gun = Member.GetWeaponProjectile()!;
        game.Driver.Wait(0.5f);
        var rounds = gun.GetCurrentClipAmmo();
        game.Driver.Wait(0.5f);
        Assert.Equal(rounds, gun.GetCurrentClipAmmo());

        game.Driver.Press(0.02f, 0.4f);
        game.WaitUntil(() => gun.GetCurrentClipAmmo() == 0, "the last round", 15);
        game.Driver.Wait(1);
        Assert.Equal((0, 0), (gun.GetCurrentClipAmmo(), Member.AiBrain.GetSquadFireALM()!.TimeSinceLastFire));

        game.Driver.Release();
        game.WaitUntil(() => gun.GetCurrentClipAmmo() == gun.GetClipCapacity(), "a full clip", 4);
    }

    [Fact]
    public void Feet_are_on_the_ground_at_every_stop_of_an_uneven_island()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer);
        game.StartMission("isle05");
        game.Driver.Press(0.5f, 0.2f);
        game.WaitForFight();
        Member.GetWeaponProjectile()!.ForceDisabled = true; // or a gun would fall before the camera rests

        BuildingController building;
        do
        {
            building = game.WaitForFight();
            game.Driver.Wait(0.6f);
            Assert.Equal(building.Transform.Position.Y, Member.Transform.Position.Y, 0.3f);
            Assert.True(MemberInPicture.XY.Near(new(0.5f, 0.2f), 0.04f), $"{building.Name}: {MemberInPicture}");
            foreach (var side in (float[])[0, 1, 0.5f])
            {
                game.Driver.Move(side, 0.45f);
                game.Driver.Wait(0.3f);
                Assert.Equal(building.Transform.Position.Y, Member.Transform.Position.Y, 0.3f);
            }

            game.Driver.Move(0.5f, 0.2f);
            game.WinFight();
        }
        while (building.BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase);
    }
}
