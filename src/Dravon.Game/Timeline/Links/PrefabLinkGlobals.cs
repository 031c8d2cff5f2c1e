/*
 * Keeps the class names and member paths common to links, and registers delegate types and setters
 * for members that overrides touch. The static constructor does the registering once, before the
 * first use of any static member here, so reading one of the tables is enough to set it off. The
 * tables are plain arrays: readonly fixes the reference but not the elements, so callers must
 * leave those unchanged.
 */
namespace QOR;

/// <summary>The names that all links share, and quick ways to the members that overrides touch most.</summary>
public static class PrefabLinkGlobals
{
    /// <summary>
    /// The nameof entries equal the Type.Name text that PrefabLinkCompiler hashes, so renaming a
    /// class changes both.
    /// </summary>
    public static readonly string[] PrefabLinkGlobalAssemblies =
    [
        nameof(Animator), nameof(Camera), nameof(Light), nameof(Body), nameof(Transform), nameof(MeshRenderer),
        nameof(MeshHolder), nameof(MeshCollider), nameof(BoxCollider), nameof(CapsuleCollider), nameof(SkinnedRenderer),
    ];

    /// <summary>
    /// An entry is a whole member path, which may carry an index, as "materials[0]" does.
    /// </summary>
    public static readonly string[] PrefabLinkGlobalStrings =
    [
        "enabled", "EditorOnly", "localPosition", "localRotation", "localScale", "castShadows", "shadowCastingMode",
        "lightmapIndex", "lightmapTilingOffset", "lightmapScaleOffset", "receiveShadows", "useLightProbes",
        "m_ScaleInLightmap", "materials[0]", "convex", "isTrigger", "material", "mesh", "smoothSphereCollisions",
        "size", "center", "radius", "height", "direction",
    ];

    /// <summary>As data before version 9 spells them.</summary>
    public static readonly string[] PrefabLinkGlobalStrings_Legacy =
    [
        "Enabled", "LocalPosition", "LocalRotation", "LocalScale", "CastShadows", "LightmapIndex",
        "LightmapTilingOffset", "ReceiveShadows", "UseLightProbes", "Convex", "IsTrigger", "Material", "Mesh",
        "SmoothSphereCollisions",
    ];

    static PrefabLinkGlobals()
    {
        // Each pair is a class and a value type, so a new combination needs its own call.
        DelegateSupport.RegisterActionType<Transform, Vector3>();
        DelegateSupport.RegisterActionType<Transform, Quaternion>();
        DelegateSupport.RegisterActionType<Component, bool>();
        DelegateSupport.RegisterActionType<Renderer, bool>();
        DelegateSupport.RegisterActionType<Renderer, ShadowCastingMode>();
        DelegateSupport.RegisterActionType<ParticleEffect, bool>();
        DelegateSupport.RegisterActionType<Collider, bool>();
        DelegateSupport.RegisterActionType<Collider, float>();
        DelegateSupport.RegisterActionType<BoxCollider, Vector3>();
        DelegateSupport.RegisterActionType<MeshCollider, bool>();
        DelegateSupport.RegisterActionType<MeshCollider, Mesh>();
        DelegateSupport.RegisterFunctionType<UIElement, Vector2>();
        DelegateSupport.RegisterFunctionType<UIElement, Vector3>();

        // The key follows the property's name through nameof, and the assignment runs the
        // property's own setter.
        DelegateSupport.RegisterSetMethod<Transform, Vector3>(
            nameof(Transform.LocalPosition), (on, value) => on.LocalPosition = value);
        DelegateSupport.RegisterSetMethod<Transform, Quaternion>(
            nameof(Transform.LocalRotation), (on, value) => on.LocalRotation = value);
        DelegateSupport.RegisterSetMethod<Transform, Vector3>(
            nameof(Transform.LocalScale), (on, value) => on.LocalScale = value);
    }
}
