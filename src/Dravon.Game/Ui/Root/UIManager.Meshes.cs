namespace Dravon;

// Drawn elements borrow the components that show their mesh. One that is off for a moment gets the same ones back.
public sealed partial class UIManager
{
    public sealed class MeshComponentInfo(MeshHolder meshFilter, MeshRenderer meshRenderer)
    {
        public bool InUse;

        /// <summary>Steps since it was given back.</summary>
        public int Timeout;

        public int BatchingGroup = -1;

        internal bool Ageing;

        public MeshHolder MeshFilter => meshFilter;

        public MeshRenderer MeshRenderer => meshRenderer;
    }

    const int StepsKept = 6;

    static readonly Dictionary<UIElement, MeshComponentInfo> MeshInfo = [];

    /// <summary>Only these are looked at in each step, so that a screen at rest costs nothing.</summary>
    static readonly List<UIElement> Returned = [];

    public static MeshHolder ObtainMeshFilter(UIElement element) => Claim(GetMeshInfo(element)).MeshFilter;

    public static MeshRenderer ObtainMeshRenderer(UIElement element, int batchingGroup)
    {
        var info = Claim(GetMeshInfo(element));
        info.BatchingGroup = batchingGroup;
        return info.MeshRenderer;
    }

    public static void ReleaseMeshInfo(UIElement element, bool immediate)
    {
        if (!MeshInfo.TryGetValue(element, out var info))
            return;

        if (immediate)
            Discard(element, info);
        else if (!info.Ageing)
            Returned.Add(element);

        (info.InUse, info.Ageing) = (false, true);
    }

    public static void CancelMeshComponentDestruction(UIElement element)
    {
        if (MeshInfo.TryGetValue(element, out var info))
            Claim(info);
    }

    public static MeshComponentInfo GetMeshInfo(UIElement element)
    {
        if (!MeshInfo.TryGetValue(element, out var info) || info.MeshFilter == null || info.MeshRenderer == null)
        {
            MeshInfo[element] = info = new(element.Host.GetOrAdd<MeshHolder>(), element.Host.GetOrAdd<MeshRenderer>());
            info.MeshRenderer.Order = element.DrawOrder;
        }

        info.MeshRenderer.Enabled = true;
        return info;
    }

    static MeshComponentInfo Claim(MeshComponentInfo info)
    {
        (info.InUse, info.Timeout) = (true, 0);
        return info;
    }

    static void AgeMeshComponents()
    {
        var kept = 0;
        for (var i = 0; i < Returned.Count; i++)
        {
            var element = Returned[i];
            if (!MeshInfo.TryGetValue(element, out var info))
                continue;

            if (info.InUse)
                info.Ageing = false;
            else if (element == null || ++info.Timeout >= StepsKept)
                Discard(Returned[i], info);
            else
                Returned[kept++] = element;
        }

        Returned.RemoveRange(kept, Returned.Count - kept);
    }

    static void Discard(UIElement element, MeshComponentInfo info)
    {
        info.MeshRenderer.Alive?.SharedMaterial = null;
        info.MeshFilter.Alive?.SharedMesh = null;
        DestroyNow(info.MeshRenderer);
        DestroyNow(info.MeshFilter);
        MeshInfo.Remove(element);
    }
}
