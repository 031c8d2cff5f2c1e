namespace Dravon;

public sealed partial class UIAtlas
{
    /// <summary>What a sprite is in every definition.</summary>
    public sealed class SpriteInfo
    {
        public string Name = "";
        public string TextureGUID = "";

        /// <summary>Only the left half is stored.</summary>
        public bool MirrorHorizontally;

        /// <summary>Only the upper half is stored.</summary>
        public bool MirrorVertically;

        // Shares of the whole picture, mirrored halves included.
        public float BorderLeft;
        public float BorderRight;
        public float BorderTop;
        public float BorderBottom;

        // Shares of the stored part.
        public float InnerMarginLeft;
        public float InnerMarginRight;
        public float InnerMarginTop;
        public float InnerMarginBottom;

        public UIAtlasSprite.SpriteType SpriteType;
        public SpriteMeshInfo? SpriteMeshInfo;
        public int Version;
    }

    public sealed class SpriteMeshInfo
    {
        public Vector3[] Vertices = [];
        public Vector2[] Uvs = [];
        public int[] Indices = [];
    }

    /// <summary>Where a sprite lies in the texture of one definition, in shares from its top left.</summary>
    public sealed class SpriteUVs
    {
        public float Left;
        public float Right = 1;
        public float Top;
        public float Bottom = 1;
        public int SourceWidth;
        public int SourceHeight;

        /// <summary>The mesh of a tight sprite, in percent of the element from its bottom left.</summary>
        public Vector3[] Vertices = [];

        public Vector2[] Uvs = [];
        public int[] Indices = [];

        [Runtime]
        public float Width
        {
            get => Right - Left;
            set => Right = Left + value;
        }

        [Runtime]
        public float Height
        {
            get => Bottom - Top;
            set => Bottom = Top + value;
        }
    }

    /// <summary>The atlas in one definition. Its material is loaded when it is first drawn.</summary>
    public sealed class UILOD
    {
        public string MaterialResourcePath = "";
        public string MaterialAssetPath = "";
        public int MaxTextureSize = 2048;
        public int TexturePadding = 2;
        public List<SpriteUVs> SpriteUVs = [];

        Material? lodMaterial;
        bool lodMaterialLocked;
        AssetRef? materialAssetRef;

        public SpriteUVs? GetSpriteUVs(int index) => index >= 0 && index < SpriteUVs.Count ? SpriteUVs[index] : null;

        public Material? GetMaterial(UIAtlas atlas, bool loadMaterial)
        {
            if (lodMaterial == null && loadMaterial && !lodMaterialLocked)
                LoadMaterial(atlas);
            return lodMaterial.Alive;
        }

        public void LoadMaterial(UIAtlas atlas)
        {
            if (lodMaterial != null)
                return;

            lodMaterial = atlas.AssetDeployType == DeployType.AssetBundle
                ? LoadAtlasFromAssetBundle(MaterialAssetPath)
                : Packaged.Load<Material>(MaterialResourcePath);
            UIManager.Instance.RegisterAtlasAsset(atlas, this);
        }

        public Material? LoadAtlasFromAssetBundle(string path)
        {
            var before = materialAssetRef;
            materialAssetRef = AssetManager.LoadAsset(path, asyncLoad: false);
            before?.UnloadAsset();
            return materialAssetRef.Asset as Material;
        }

        /// <summary>Forgets the material without unloading it.</summary>
        public void DestroyMaterial() => lodMaterial = null;

        /// <summary>A packaged material leaves memory with the next release of unused assets.</summary>
        public void ForceUnloadMaterial(DeployType deployType, bool lockMaterial)
        {
            if (lodMaterial == null)
                return;

            lodMaterialLocked = lockMaterial;
            lodMaterial = null;
            if (deployType != DeployType.AssetBundle)
                return;

            materialAssetRef?.UnloadAsset();
            materialAssetRef = null;
        }

        public void ForceLoadMaterial(UIAtlas atlas)
        {
            lodMaterialLocked = false;
            LoadMaterial(atlas);
        }
    }
}
