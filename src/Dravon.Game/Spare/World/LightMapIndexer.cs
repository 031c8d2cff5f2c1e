namespace Dravon;

/// <summary>Gives the renderers of a scene their light maps back once it has loaded.</summary>
public sealed class LightMapIndexer : Component, ISceneRoot
{
    public sealed class LightMapRendererData
    {
        public Renderer? R;
        public int Idx;
        public Vector4 TilingOffset;
    }

    public List<LightMapRendererData> LightMapData = [];

    public void OnSceneLoaded() => ApplyLightMapData();

    public void ApplyLightMapData()
    {
        foreach (var data in LightMapData)
        {
            if (data.R != null)
                (data.R.LightmapIndex, data.R.LightmapScaleOffset) = (data.Idx, data.TilingOffset);
        }
    }
}
