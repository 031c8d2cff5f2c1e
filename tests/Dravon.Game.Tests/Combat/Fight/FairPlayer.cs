using TargetType = Dravon.TargetMarker.TargetType;

namespace Dravon.Game.Tests;

/// <summary>
/// Plays a raid with the mouse alone, as an attentive person would: not at once, and not without fault.
/// </summary>
/// <remarks>
/// He steps under a target, sidesteps shots that he has had time to see, and lets go to call the member whose colour
/// suits the building, or to use a skill that is ready.
/// Call <see cref="Step"/> before each step of the loop.
/// </remarks>
/// <param name="careless">He aims slowly, dodges nothing, and calls another member only when one has fallen.</param>
sealed class FairPlayer(bool careless = false)
{
    const float Reaction = 0.25f;

    /// <summary>He looks again after so many seconds.</summary>
    readonly float attention = careless ? 2 * Reaction : Reaction;

    /// <summary>Pictures' widths a second.</summary>
    readonly float handSpeed = careless ? 0.6f : 1.6f;

    /// <summary>The share of the picture's height at which he holds the member.</summary>
    const float Row = 0.2f;

    const float ClickSeconds = 0.066f;

    const float SidestepMetres = 1.6f;

    /// <summary>From the middle of a mark on the ground, in which a strike will land.</summary>
    const float MarkMetres = 2;

    readonly List<Projectile> shots = [];
    IEnumerator<bool>? swapping;
    BuildingController? swappedFor, skillUsedAt;
    float hand = 0.5f, goal = 0.5f;
    float untilNextLook;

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

        if ((untilNextLook -= Clock.UnscaledDelta) <= 0)
        {
            untilNextLook += attention;
            Look(building, member, camera);
        }

        hand = Maths.MoveTowards(hand, goal, handSpeed * Clock.UnscaledDelta);
        Input.SimulateMouse(new Vector2(hand * Window.Width, Row * Window.Height));
        Input.SimulateButton(MouseButton.Left, down: !HUD_UI2D.ButtonBeingPressed()); // a card was in the way
    }

    /// <summary>Lets go, waits for the cards, and clicks a card or a skill's button.</summary>
    static IEnumerator<bool> Click(string element)
    {
        Input.SimulateButton(MouseButton.Left, down: false);
        for (var waited = 0f; waited < 3 * Reaction; waited += Clock.UnscaledDelta)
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
        if (!careless)
            Lead(building);

        // It is the weapon that must be under the target, and he carries it to one side.
        var body = member.Transform;
        var muzzle = member.GetWeaponProjectile().Alive?.Transform.Position ?? body.Position;
        goal = Across(Target(building)) - (Across(muzzle) - Across(body.Position));
        if (!careless && Threat(body) is { } side)
        {
            var away = body.Position - body.Right * MathF.CopySign(SidestepMetres, side);
            goal = Across(away) is > 0.1f and < 0.9f and var free ? free : Across(2 * body.Position - away);
        }

        goal = Maths.Clamp(goal, 0.03f, 0.97f);

        float Across(Vector3 point) => camera.WorldToViewport(point).X;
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

    /// <summary>The defender who is nearest to his hand; without one, the middle of the building.</summary>
    Vector3 Target(BuildingController building)
    {
        var (target, least) = (building.Transform.Position, float.MaxValue);
        foreach (var marker in TargetMarkerManager.Instance.ListActiveTM)
        {
            var apart = MathF.Abs(marker.VScreenPos.X / Window.Width - hand);
            if (marker.Matches(TargetType.EnemyTroop | TargetType.EnemyTurret)
                && (marker.BuildingOwner == building || marker.BuildingOwner == null) && apart < least)
                (target, least) = (marker.VWorldPos, apart);
        }

        return target;
    }

    /// <summary>How far to his right an enemy's shot will soon pass or land, if that is close enough to hit.</summary>
    float? Threat(Transform body)
    {
        shots.Clear();
        SceneObject.All(shots, inactive: false);
        foreach (var shot in shots)
        {
            var (way, heading) =
                ((body.Position - shot.Transform.Position).Flat, shot.Transform.Forward.Flat.Normalized);
            var ahead = Vector3.Dot(way, heading);
            var miss = Vector3.Dot(heading * ahead - way, body.Right);
            if (shot is ProjectileTargetArea)
            {
                if (way.Length() < MarkMetres)
                    return -Vector3.Dot(way, body.Right);
                continue;
            }

            if (shot.OwnerType >= Weapon.OwnerType.Enemy && ahead is > 2 and < 8 && MathF.Abs(miss) < 0.7f)
                return miss;
        }

        return null;
    }
}
