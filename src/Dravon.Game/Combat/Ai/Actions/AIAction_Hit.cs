namespace Dravon;

/// <summary>Makes a guard a target, and shows each hit on him. While he reels he does nothing else.</summary>
public sealed class AIAction_Hit : AIAction
{
    static readonly StateSet Reeling = new("Hit");

    /// <summary>Red, green, blue and alpha.</summary>
    public List<float> FlashCol = [];

    /// <summary>Without one it follows from the kind of body.</summary>
    public string HitSoundString = "";

    readonly List<TintChildMaterials> hitTints = [];
    bool beenHit;

    public override string ActionTokenName => "hit";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        OwnerBrain.AddTargetMarker(
            TargetMarker.TargetType.EnemyTroop, assignBuilding: true, forceActive: true, forceNewType: true);
    }

    public override void LateInit()
    {
        UpdateFlashTintComponents();
        OwnerBrain.ListenToIKProxy();
    }

    // The spawner adds the tint after the actions were built.
    public override void PostWeaponAdd() => UpdateFlashTintComponents();

    public override int EvaluateWeight()
    {
        if (!beenHit || OwnerBrain.IsDead)
            return 0;

        beenHit = Reeling.Has(NextState) || Reeling.Has(CurrentState);
        return beenHit ? ActionWeights.HIT : 0;
    }

    public override bool ActionProcessHit(HitInfo hitInfo)
    {
        if (beenHit)
            return false;

        beenHit = true;
        Audio.Post(GetHitString(), OwnerBrain.Host);
        if (hitTints.Count == 0)
            UpdateFlashTintComponents();
        if (hitInfo.AttackerIsPlayer() && OwnerBrain.OkToDamage)
        {
            foreach (var tint in hitTints)
                tint.Alive?.FlashMe(FlashCol is [var r, var g, var b, var a] ? new Colour(r, g, b, a) : Colour.White);
        }

        // A shot only makes him flinch, or steady fire would keep him from ever answering it.
        if (OwnerBrain.OkToHitReact && hitInfo.Type == HitInfo.DamageType.Explosion)
            Anim.Alive?.SetFloat(AIBrainManager.AnimID_Hit, 1);
        else if (OwnerBrain.OkToHitReact)
            Anim.Alive?.SetTrigger(AIBrainManager.AnimID_HitTrigger);
        return false;
    }

    /// <summary>For when parts were added to the body.</summary>
    public void UpdateFlashTintComponents()
    {
        hitTints.Clear();
        OwnerBrain.Host.AllBelow(hitTints);
        foreach (var tint in hitTints)
            tint.UpdateChildMaterials();
    }

    public string GetHitString() => HitSoundString.Length > 0 ? HitSoundString
        : OwnerBrain.Type is AIBrain.EnemyType.Vehicle or AIBrain.EnemyType.MechBoss ? "Bullet_Impact/Metal"
        : "Bullet_Impact/Flesh";
}
