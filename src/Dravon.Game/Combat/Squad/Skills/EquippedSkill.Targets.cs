/*
 * Keeps a running skill's effects attached to the right targets. The skill manager calls
 * FindIndividualEffects in each step of a running skill, then KeepEffectsOn if the skill has extra
 * effects, or else DoIndividualEffects once there are templates. KillIndividualEffects clears up
 * at the end. The copies in individualEffects and the objects in targetsDone belong together: a
 * target in targetsDone is not treated again until it is released or everything is cleared.
 */
namespace Dravon;

// The effects that a running skill hangs on each of its targets.
public sealed partial class EquippedSkill
{
    readonly List<SceneObject> individualEffects = [];
    readonly List<SceneObject> targetsDone = [];
    readonly List<SceneObject> targets = [];
    readonly List<EnemyBaseController> enemies = [];

    /// <summary>Filled while it runs.</summary>
    public List<SceneObject> IndividualEffectPrefabs { get; } = [];

    public IReadOnlyList<SceneObject> IndividualEffects => individualEffects;

    /// <summary>Looks the templates up, unless it has some.</summary>
    public void FindIndividualEffects()
    {
        // Makes the call cheap enough for every step. While nothing has been found, the next step
        // tries again; templates added from elsewhere also end the search.
        if (IndividualEffectPrefabs.Count > 0 || GameResourceHolder.Instance.Alive is not { } resources)
            return;

        foreach (var name in Def.IndividualEffectNames)
        {
            if (name.Length > 0 && resources.GetReferencedSpecialAttackPrefab(name).Alive is { } template)
                IndividualEffectPrefabs.Add(template);
        }
    }

    /// <summary>Gives every target that is new its effects, and its share of the repeated damage.</summary>
    public void DoIndividualEffects()
    {
        // Runs backwards because Release removes the entry at i, which would make a forward loop
        // skip the next one.
        for (var i = targetsDone.Count - 1; i >= 0; i--)
        {
            if (HasLeft(targetsDone[i]))
                Release(i);
        }

        foreach (var target in GetTargetList(ignore: targetsDone))
        {
            // Not marked as done, so a target that walks into the area later is still picked up.
            if (IsOutsideArea(target))
                continue;

            // Marked before the tests below, so one without a character or brain, or one too late
            // for a hit, is not tried again in every step.
            targetsDone.Add(target);
            if (target.Get<CharController>().Alive is { } character && character.AiBrain != null && Afflict(character))
                Attach(target);
        }
    }

    /// <summary>Moves the effects to this one target; null takes them away.</summary>
    public void KeepEffectsOn(SceneObject? target)
    {
        // Without templates there is nothing to attach, and a target that already has its effects
        // keeps them instead of having them restarted in each step.
        if (target != null && (IndividualEffectPrefabs.Count == 0 || targetsDone.Contains(target)))
            return;

        KillIndividualEffects();
        if (target == null)
            return;

        Attach(target);
        targetsDone.Add(target);
    }

    /// <summary>Repeated damage that is under way goes on.</summary>
    public void KillIndividualEffects()
    {
        foreach (var effect in individualEffects)
            EngineObject.Destroy(effect);
        individualEffects.Clear();
        targetsDone.Clear();
    }

    /// <returns>A list that the next call fills anew.</returns>
    List<SceneObject> GetTargetList(List<SceneObject> ignore)
    {
        // One list is reused to spare an allocation per step, so callers must not keep it across
        // calls.
        targets.Clear();
        if (DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: true).Alive is { } building)
        {
            enemies.Clear();
            if (Def.Targets.Contains("enemy"))
                building.Host.AllBelow(enemies, inactive: false);
            foreach (var enemy in enemies)
                Add(enemy.Host);
            if (Def.Targets.Contains("building"))
                Add(building.Host);
        }

        if (!Def.Targets.Contains("squad"))
            return targets;

        foreach (var member in SquadController.Instance.GetSquad())
        {
            if (member != null && Suits(member))
                Add(member.Host);
        }

        return targets;

        void Add(SceneObject target)
        {
            if (!ignore.Contains(target))
                targets.Add(target);
        }
    }

    bool Suits(EnemyBaseController member)
    {
        // A skill without an element suits every member here, and so does a member without a
        // damage handler.
        if (Def.DamageElement.Length > 0 && member.DamageHandlerRef is { } body
            && body.GetDamageElement() != DamageElementNames.FromName(Def.DamageElement))
            return false;

        // Only the owner suits an "activeThis" skill, or one whose buffs are all for the owner
        // alone. A member without a card passes as well.
        var ownerOnly = Def is { Tense: "activeThis" } or { ActiveBuffs: [], PassiveBuffs: [], PassiveThisBuffs: not [] };
        return !ownerOnly || member.MetaCard is not { } card || card.IID == OwnerID;
    }

    bool IsOutsideArea(SceneObject target) =>
        IsArea && BuffManager.Instance.IsInBuffArea(FriendlyID, target.Transform.Position) == null;

    /// <summary>A fallen guard's body goes back to its pool, and the next guard may come in the same one.</summary>
    bool HasLeft(SceneObject target) => target == null || IsOutsideArea(target)
        || (!target.ActiveInHierarchy && target.Get<EnemyBaseController>().Alive is { IsFriendly: false });

    void Release(int index)
    {
        var target = targetsDone[index];
        targetsDone.RemoveAt(index);
        for (var i = individualEffects.Count - 1; i >= 0; i--)
        {
            // Skips effects that sit on another target. Those that no longer exist fall through
            // and leave the list too.
            if (individualEffects[i].Alive is { } effect && effect.Transform.Parent.Alive?.Host != target)
                continue;

            EngineObject.Destroy(individualEffects[i]);
            individualEffects.RemoveAt(i);
        }
    }

    /// <returns>False if it is too late for even one of the repeated hits.</returns>
    bool Afflict(CharController target)
    {
        if (Def is not { RepeatDamageCount: > 0, RepeatDamageInterval: > 0 })
            return true;

        // The hits that still fit into the time left: 3.2 seconds at an interval of 0.5 give 6.4,
        // so 6 hits; 0.2 seconds give 0.4, so none. A latecomer gets fewer hits, not stronger
        // ones, as RepeatAttacker divides the damage by RepeatDamageCount.
        var hits = (int)MathF.Round(DurationTimer / Def.RepeatDamageInterval);
        if (hits > 0)
            RepeatAttacker.AddRepeatAttacker(target, this, Def.RepeatDamageInterval, hits);
        return hits > 0;
    }

    void Attach(SceneObject target)
    {
        foreach (var template in IndividualEffectPrefabs)
        {
            // Made a child of the target, so that it moves along and Release can find it by its
            // parent.
            var effect = template.Copy(target.Transform.Position, target.Transform.Rotation, target);
            (effect.Transform.LocalPosition, effect.Transform.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
            individualEffects.Add(effect);
            effect.Get<TimelineController>().Alive?.PlayRange("Loop");
            effect.Below<MaterialColorTintMessage>().Alive?.SetElement(Def.DamageElement);
        }
    }
}
