namespace Dravon;

/// <summary>
/// An asset that names one sprite of an atlas. The game reads only the atlas and the name; the rest describes how the
/// sprite was cut.
/// </summary>
public sealed class UIAtlasSprite : DataAsset
{
    public enum SpriteType
    {
        Quad,

        /// <summary>Drawn with a mesh of its own that leaves out the empty corners.</summary>
        Tight,
    }

    public sealed class Vector2ArrayWrapper
    {
        public Vector2[] Array = [];
    }

    public sealed class ListArrayWrapper
    {
        public List<Vector2ArrayWrapper> List = [];
    }

    [AlsoNamed("spriteType")]
    public SpriteType Type;

    [RefersTo(NameKind.Sprite)]
    public string SpriteName = "";

    public string TextureGUID = "";
    public UIAtlas? Atlas;
    public string AtlasGUID = "";
    public int[] Border = new int[4];
    public int[] InnerMargin = new int[4];
    public bool MirrorHorizontally;
    public bool MirrorVertically;
    public Vector3[] Vertices = [];
    public Vector2[] Uvs = [];
    public int[] Indices = [];
    public float SlopeThreshold = 15;
    public float GapRemovalThreshold = 15;
    public bool ForceClamp = true;
    public ListArrayWrapper ClosedEdges = new();
}
