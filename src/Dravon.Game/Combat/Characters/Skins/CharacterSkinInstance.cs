namespace Dravon;

/// <summary>One figure that a skin's factory has made.</summary>
public sealed class CharacterSkinInstance : Script, IGameAssetInstance, IPoolRecycleable
{
    CharacterAvatarRoot? avatarRoot;
    bool searched;

    public CharacterSkinFactory? OwnerSkinFactory { get; private set; }

    public Animator? Animator => field = field.Alive ?? AvatarRoot().Alive?.Get<Animator>();

    public SceneObject GameObject => Host;

    /// <summary>Those of its parts, without what it carries.</summary>
    public Renderer[] Renderers { get; private set; } = [];

    /// <summary>The renderers get materials of their own, so that a tint reaches no other figure.</summary>
    public void Bind(CharacterSkinFactory factory, Renderer[] renderers)
    {
        (OwnerSkinFactory, Renderers) = (factory, renderers);
        foreach (var renderer in renderers)
            _ = renderer.Materials;
    }

    public CharacterAvatarRoot? AvatarRoot()
    {
        if (searched)
            return avatarRoot;

        var found = Host.AllBelow<CharacterAvatarRoot>();
        if (found.Length != 1)
            Log.Error($"Incorrect avatar root setup : {Name}");
        (avatarRoot, searched) = (found.FirstOrDefault(), true);
        return avatarRoot;
    }

    public void Show(bool state)
    {
        foreach (var renderer in Renderers)
            renderer.Enabled = state;
    }

    public void SetShadowCastReceive(bool cast, bool receive)
    {
        foreach (var renderer in Renderers)
            (renderer.CastShadows, renderer.ReceiveShadows) = (cast, receive);
    }

    public void PoolObject_Warmup()
    {
    }

    /// <summary>Its last life may have ended hidden, shrunk or out of everybody's aim.</summary>
    public void PoolObject_Start()
    {
        Show(true);
        Transform.LocalScale = Vector3.One;
        Host.Below<TargetMarker>().Alive?.Type = TargetMarker.TargetType.NONE;
    }

    public void PoolObject_OnDestroy()
    {
    }
}
