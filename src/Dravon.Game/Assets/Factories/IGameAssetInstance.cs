namespace Dravon;

/// <summary>A thing that a factory has made.</summary>
public interface IGameAssetInstance
{
    Animator? Animator { get; }

    SceneObject GameObject { get; }

    Renderer[] Renderers { get; }

    void Show(bool state);

    void SetShadowCastReceive(bool cast, bool receive);
}
