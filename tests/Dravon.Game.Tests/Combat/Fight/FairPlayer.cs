using TargetType = Dravon.TargetMarker.TargetType;

namespace Dravon.Game.Tests;

/// <summary>
/// Plays a raid with the mouse alone, as a person would: not at once, and not without fault.
/// </summary>
/// <remarks>
/// He steps under a target, sidesteps what he has seen coming, and lets go to call the member whose colour
/// suits the building, or to use a skill that is ready. He knows only what is to be seen in the playfield.
/// Call <see cref="Step"/> before each step of the loop.
/// </remarks>
/// <param name="reflexes">An attentive player's, if not named.</param>
sealed class FairPlayer(Reflexes? reflexes = null)
{
    /// <summary>The share of the picture's height at which he holds the member, and where he goes out of glue or smoke.</summary>
    const float Row = 0.2f, RowBeyond = 0.27f;

    const float CardSeconds = 0.75f, ClickSeconds = 0.066f;

    const float SidestepMetres = 1.6f;

    /// <summary>From the middle of a mark on the ground, in which a strike will land.</summary>
    const float MarkMetres = 2;

    /// <summary>From the middle of a shot's way, or of a line along which one will come.</summary>
    const float WayMetres = 0.7f;

    readonly Reflexes reflexes = reflexes ?? Reflexes.Attentive;
    readonly List<Projectile> shots = [];
    readonly List<MuzzleChargeContoller> muzzles = [];

    /// <summary>Shots in the air, and whether he has noticed them. A life that grew again is a new shot's.</summary>
    readonly Dictionary<Projectile, (float Life, bool Noticed)> noticed = [];

    readonly Queue<(float Due, float Goal)> intentions = [];
    IEnumerator<bool>? swapping;
    BuildingController? fighting, swappedFor, skillUsedAt;
    float at = 0.5f, goal = 0.5f, heading = 0.5f;
    float time, nextLook, began, row;

    static SquadController Squad => SquadController.Instance;

    public void Step()
    {
        if (swapping?.MoveNext() == true)
            return;

        swapping = null;
        var building = DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: true);
        if (building == null || Squad.GetActiveSquadMember().Alive is not { } member
            || CameraManager.GetMainCamera().Alive is not { } camera)
        {
            Input.SimulateButton(MouseButton.Left, down: false);
            return;
        }

        time += Clock.UnscaledDelta;
        if (fighting != building)
            (fighting, began, row) = (building, time, Row);
        if (time >= nextLook)
        {
            nextLook = time + reflexes.Attention;
            Look(building, member, camera);
        }

        while (intentions.TryPeek(out var next) && next.Due <= time)
            goal = intentions.Dequeue().Goal;
        at = reflexes.Sways
            ? 0.5f + 0.27f * MathF.Sin(2.6f * time)
            : Maths.MoveTowards(at, goal, reflexes.Speed * Clock.UnscaledDelta);
        Input.SimulateMouse(new Vector2(Playfield.Left + at * Playfield.Width, row * Window.Height));
        Input.SimulateButton(MouseButton.Left, down: !HUD_UI2D.ButtonBeingPressed()); // a card was in the way
    }

    /// <summary>Lets go, waits for the cards, and clicks a card or a skill's button.</summary>
    static IEnumerator<bool> Click(string element)
    {
        Input.SimulateButton(MouseButton.Left, down: false);
        for (var waited = 0f; waited < CardSeconds; waited += Clock.UnscaledDelta)
            yield return true;
        if (Driver.Locate?.Invoke(element) is not { } card)
            yield break;

        Input.SimulateMouse(card.Center);
        for (var held = 0f; held < 2 * ClickSeconds; held += Clock.UnscaledDelta)
        {
            Input.SimulateButton(MouseButton.Left, down: held < ClickSeconds);
            yield return true;
        }
    }

    static int BestSlotAgainst(DamageElement colour)
    {
        var target = new DamageReceiver();
        target.ParseReceiver(colour, "");
        return Enumerable.Range(0, Squad.GetSquad().Count).Where(Squad.IsSquadIndexAlive)
            .OrderByDescending(slot => Advantage(Squad.GetSquad()[slot], target))
            .ThenByDescending(Squad.IsSquadIndexActive)
            .FirstOrDefault(Squad.SquadIndexActive());
    }

    static float Advantage(EnemyBaseController member, DamageReceiver target)
    {
        var attacker = new DamageAttacker();
        attacker.ParseAttacker(member.AiBrain!.Element, 100, "");
        return attacker.ApplyToReceiver(target);
    }

    void Look(BuildingController building, EnemyBaseController member, Camera camera)
    {
        if (reflexes.Speed == 0)
            return;
        if (time - began >= reflexes.LeadsAfter)
            Lead(building);
        if (reflexes.Sways)
            return;
        if (member.AiBrain!.FindAIAction("squadsurfacemods") is AIAction_SquadSurfaceMods ground
            && (ground.EffectGlue || ground.EffectSmoke))
            row = RowBeyond;

        var body = member.Transform;
        var wanted = Across(Target(building));
        if (Threat(body, camera) is { } side)
        {
            var away = body.Position - body.Right * MathF.CopySign(SidestepMetres, side);
            wanted = Across(away) is > 0.1f and < 0.9f and var free ? free : Across(2 * body.Position - away);
        }

        wanted += (2 * Rng.Value - 1) * reflexes.Error;
        heading = Maths.Clamp(wanted, 0.03f, 0.97f);
        intentions.Enqueue((time + reflexes.Delay, heading));

        float Across(Vector3 point) => Playfield.ShareOf(camera.WorldToScreen(point)).X;
    }

    /// <summary>Calls the member whose colour suits, and uses one skill.</summary>
    void Lead(BuildingController building)
    {
        if (swappedFor != building && CameraManager.Instance.IsSettledInShooterMode(1)
            && AIAction_SquadSlowMo.PressedThisCoverPoint)
        {
            swappedFor = building;
            var best = BestSlotAgainst(building.GetBuildingColour());
            swapping = Squad.IsSquadIndexActive(best) ? null : Click($"Grid:Card_{best + 1}");
        }

        for (var slot = 0; slot < Squad.GetSquad().Count && swapping == null && swappedFor == building; slot++)
        {
            if (skillUsedAt != building && SquadSkillManager.Instance.CanActivateSkillButton(slot))
                (swapping, skillUsedAt) = (Click($"Button:SB{slot + 1}"), building);
        }
    }

    /// <summary>
    /// The defender who is nearest to where his hand is going; without one, the middle of the building. Nearest to the
    /// hand itself would send him to and fro between two, as it lags behind his eyes.
    /// </summary>
    Vector3 Target(BuildingController building)
    {
        var (target, least) = (building.Transform.Position, float.MaxValue);
        foreach (var marker in TargetMarkerManager.Instance.ListActiveTM)
        {
            var apart = MathF.Abs(Playfield.ShareOf(marker.VScreenPos).X - heading);
            if (marker.Matches(TargetType.EnemyTroop | TargetType.EnemyTurret)
                && (marker.BuildingOwner == building || marker.BuildingOwner == null) && apart < least)
                (target, least) = (marker.VWorldPos, apart);
        }

        return target;
    }

    /// <summary>How far to his right an enemy's shot will soon pass or land, if that is close enough to hit.</summary>
    float? Threat(Transform body, Camera camera)
    {
        muzzles.Clear();
        SceneObject.All(muzzles, inactive: false);
        foreach (var muzzle in muzzles)
        {
            if (muzzle.AimLine.Alive is { Enabled: true, Points: [var from, .., var to] }
                && Aside(body, from, (to - from).Flat.Normalized) is { Ahead: > 0 } line
                && MathF.Abs(line.Miss) < WayMetres && Rng.Value < reflexes.SeesMark)
                return line.Miss;
        }

        shots.Clear();
        SceneObject.All(shots, inactive: false);
        foreach (var shot in shots)
        {
            if (shot.OwnerType < Weapon.OwnerType.Enemy || !Playfield.Contains(camera.WorldToScreen(shot.Transform.Position)))
                continue;

            if (shot is ProjectileTargetArea)
            {
                var way = (body.Position - shot.Transform.Position).Flat;
                if (way.Length() < MarkMetres && Rng.Value < reflexes.SeesMark)
                    return -Vector3.Dot(way, body.Right);
                continue;
            }

            var (ahead, miss) = Aside(body, shot.Transform.Position, shot.Transform.Forward.Flat.Normalized);
            if (Notices(shot) && ahead is > 2 and < 8 && MathF.Abs(miss) < WayMetres)
                return miss;
        }

        return null;
    }

    /// <summary>How far away he is from where a way begins, and how far to his right it passes.</summary>
    static (float Ahead, float Miss) Aside(Transform body, Vector3 from, Vector3 heading)
    {
        var way = (body.Position - from).Flat;
        var ahead = Vector3.Dot(way, heading);
        return (ahead, Vector3.Dot(heading * ahead - way, body.Right));
    }

    bool Notices(Projectile shot)
    {
        var known = noticed.TryGetValue(shot, out var seen) && shot.Life <= seen.Life;
        noticed[shot] = (shot.Life, known ? seen.Noticed : seen.Noticed = Rng.Value < reflexes.SeesShot);
        return seen.Noticed;
    }
}
