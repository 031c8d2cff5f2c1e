namespace QOR;

/// <summary>
/// Puts a copy of another template below its object and changes that copy as its author asked. Links nest: the inner
/// ones build and override first, and the whole tree wakes only when the outermost has finished.
/// </summary>
public sealed partial class PrefabLink : Script, IPoolRecycleable
{
    public const int SerializedVersionConst = 10;

    const uint PrefabLinkHashSeed = 0x561CCD1B;

    public int PrefabLinkVersion = SerializedVersionConst;

    [AlsoNamed("prefabLink")]
    public SceneObject? Template;

    /// <summary>
    /// In place of <see cref="Template"/>: the text under which the asset manager has loaded it. A link never loads.
    /// </summary>
    public string PrefabLinkAssetGuid = "";

    /// <summary>An inactive object below the link that holds the objects to be added to the copy.</summary>
    public SceneObject? PrefabGameObjectContainer;

    PrefabRoot? prefabRoot;
    PrefabLink? parentPrefabLink;
    SceneObject? copiedFrom;
    Dictionary<int, PrefabLink>? prefabLinkDictionary;

    /// <summary>The copy. It is authored, so that a copy of a built link does not build a second one.</summary>
    [Authored]
    public SceneObject? PrefabInstance { get; private set; }

    public SceneObject? PrefabLinkObject => Template != null || PrefabLinkAssetGuid.Length == 0
        ? Template
        : AssetManager.FindAsset(PrefabLinkAssetGuid)?.Asset as SceneObject;

    /// <summary>
    /// Makes the copy now rather than at the link's creation. A link whose template is missing stays empty for good.
    /// </summary>
    public void Initialise()
    {
        if (PrefabInstance != null)
            return;

        CreatePrefab(null, ignoreRepositionGOs: false);
        ReleaseObjectReferences();
        InitialisePrefabLinkObject();
    }

    public void CreatePrefab(PrefabLink? parent, bool ignoreRepositionGOs)
    {
        var template = PrefabInstance == null ? PrefabLinkObject : null;
        if (template == null || LeadsInACircle(template, parent))
            return;

        PrefabRoot.On(template);
        var copy = PrefabInstance = template.CopyInactive();
        (parentPrefabLink, copiedFrom, copy.Name) = (parent, template, template.Name);
        copy.Transform.SetParent(Transform, keepWorld: false);
        CacheParentPrefabRoot();
        foreach (var inner in copy.AllBelow<PrefabLink>())
            inner.CreatePrefab(this, ignoreRepositionGOs);

        BuildPrefabLinkDictionary();
        copy.Active = ApplyModifications() ?? template.Active;
        if (!ignoreRepositionGOs)
            RepositionGameObjects();
    }

    public void InitialisePrefabLinkObject() => (Template, PrefabLinkAssetGuid) = (null, "");

    /// <summary>Forgets the stored overrides and the tables that served to replay them.</summary>
    public void ReleaseObjectReferences()
    {
        PrefabInstance.Alive?.Get<PrefabRoot>().Alive?.ReleaseObjectReferences();
        (prefabLinkDictionary, prefabRoot, parentPrefabLink, copiedFrom) = (null, null, null, null);
        ForgetRecords();
    }

    public void CacheParentPrefabRoot() => prefabRoot = prefabRoot.Alive ?? Host.Above<PrefabRoot>();

    public void BuildPrefabLinkDictionary()
    {
        var inner = PrefabInstance.Alive?.AllBelow<PrefabLink>() ?? [];
        prefabLinkDictionary = new(inner.Length + 1);
        foreach (var link in inner.Prepend(this))
        {
            if (BuildPrefabLinkHash(link, this) is not 0 and var hash)
                prefabLinkDictionary[hash] = link;
        }
    }

    /// <summary>Names a link within another's copy by the links that lead up from it.</summary>
    /// <returns>0 for a link without a copy.</returns>
    public static int BuildPrefabLinkHash(PrefabLink prefabLinkChild, PrefabLink thisPrefabLink)
    {
        if (prefabLinkChild.PrefabInstance == null)
            return 0;

        List<(int FileID, int PrefabGuid)> way = [];
        for (var link = prefabLinkChild; link != null; link = link.parentPrefabLink.Alive ?? link.MakerOfItsTree())
        {
            // Data of older versions counts the outer link too; from version 6 on, not in that link's own name.
            var version = thisPrefabLink.PrefabLinkVersion;
            var counts = link != thisPrefabLink || version <= 5
                || (version < SerializedVersionConst && link != prefabLinkChild);
            if (counts && link.prefabRoot != null)
                way.Add((link.prefabRoot.FindFileID(link), link.prefabRoot.PrefabGuid));
            if (link == thisPrefabLink)
                break;
        }

        return HashOf(way);
    }

    public void PoolObject_Warmup() => Initialise();

    public void PoolObject_Start()
    {
    }

    public void PoolObject_OnDestroy()
    {
    }

    /// <param name="way">The links that lead to a copy, innermost first, each as its own template knows it.</param>
    internal static int HashOf(IReadOnlyList<(int FileID, int PrefabGuid)> way)
    {
        var hash = PrefabLinkHashSeed;
        foreach (var (fileID, prefabGuid) in way)
        {
            Helper.MM3AddHash((uint)fileID, ref hash);
            Helper.MM3AddHash((uint)prefabGuid, ref hash);
        }

        return (int)Helper.MM3Finalization(hash, way.Count * 8);
    }

    protected override void OnCreated() => Initialise();

    protected override void OnDestroyed()
    {
        Destroy(PrefabInstance);
        Destroy(PrefabGameObjectContainer);
    }

    bool LeadsInACircle(SceneObject template, PrefabLink? outer)
    {
        while (outer != null && outer.copiedFrom != template)
            outer = outer.parentPrefabLink;

        // In a copy, a reference to the template's own root has become one to the copy's.
        if (outer == null && !Transform.IsBelow(template.Transform))
            return false;

        Log.Error($"{this}: {template.Name} links to itself, and is left out.");
        InitialisePrefabLinkObject();
        return true;
    }

    /// <summary>The link whose copy it stands in, for one that was built by itself.</summary>
    PrefabLink? MakerOfItsTree()
    {
        for (var at = Transform; at.Parent != null; at = at.Parent)
        {
            var maker = Array.Find(at.Parent.Host.GetAll<PrefabLink>(), link => link.PrefabInstance == at.Host);
            if (maker != null)
                return maker;
        }

        return null;
    }
}
