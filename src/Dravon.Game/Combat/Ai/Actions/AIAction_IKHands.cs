namespace Dravon;

/// <summary>Keeps the left hand on the weapon while the character moves or fires.</summary>
public sealed class AIAction_IKHands : AIAction
{
    static readonly int[] Gripping = Array.ConvertAll(["Move", "Strafe", "BumpStart", "Fire"], Animator.Hash);

    /// <summary>For which bodies it is done.</summary>
    public bool Male, Female;

    Transform? ikLeftHandTarget;
    IKProxy? proxy;
    float ikInfluenceLeft = 1;
    bool apply;

    public override string ActionTokenName => "ikhands";

    public override int EvaluateWeight() => ActionWeights.BACKGROUND;

    public override void PostWeaponAdd()
    {
        OnRemove();
        var weapon = Fighter.Alive?.GetWeaponProjectile();
        ikLeftHandTarget = weapon.Alive?.LeftHandLocator.Alive?.Transform;
        proxy = OwnerBrain.Host.Below<IKProxy>();
        proxy.Alive?.OnAnimatorIKEvent += PlaceHand;
        apply = (OwnerBrain.Type == AIBrain.EnemyType.Female ? Female : Male)
            && weapon.Alive?.WeaponDBInstance?.GetWeaponAnimIndex() != 1;
    }

    public override void OnRemove() => proxy.Alive?.OnAnimatorIKEvent -= PlaceHand;

    void PlaceHand(int layerIndex)
    {
        if (!apply || ikLeftHandTarget == null || Anim == null)
            return;

        ikInfluenceLeft = Maths.Lerp(ikInfluenceLeft, GetIKTargetWeight(), 0.25f);
        Anim.SetHand(Hand.Left, ikLeftHandTarget.Position, ikLeftHandTarget.Rotation, ikInfluenceLeft, ikInfluenceLeft);
    }

    float GetIKTargetWeight()
    {
        if (!OwnerBrain.IsDead && Gripping.Contains(Anim!.Current().Name))
            return 1;

        if (DravonGameController.Instance.FightIsOver)
            apply = false;
        return 0;
    }
}
