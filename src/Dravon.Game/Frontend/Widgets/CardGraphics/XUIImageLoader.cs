namespace Dravon;

/// <summary>Puts a card's picture into an image.</summary>
public sealed class XUIImageLoader : XUIObjectLoader
{
    UIImage? uiImage;
    bool handleImageVisibility;
    Material? originalMaterial;
    Material? newMaterial;
    Action? onLoadedDelegate;

    /// <param name="handleImageVisibility">Hides the image until it has a picture.</param>
    public void Bind(UIImage? image, bool handleImageVisibility)
    {
        (uiImage, this.handleImageVisibility) = (image, handleImageVisibility);
        if (handleImageVisibility)
            uiImage.Alive?.Visibility = UIElement.VisibilityType.Hidden;
    }

    /// <param name="path">Without extension, as a definition's card icon has it.</param>
    public void LoadFromPath(string path, Action? onLoaded = null)
    {
        onLoadedDelegate = onLoaded;
        base.LoadFromPath(path + ".mat", OnObjectLoaded);
    }

    public override void CleanUp()
    {
        if (newMaterial != null)
        {
            EngineObject.Destroy(newMaterial);
            newMaterial = null;
            uiImage.Alive?.ImageMaterial = originalMaterial;
        }

        base.CleanUp();
    }

    void OnObjectLoaded(AssetRef assetRef)
    {
        var onLoaded = onLoadedDelegate;
        onLoadedDelegate = null;

        var material = assetRef.GetAsset<Material>();
        if (material == null)
        {
            Log.Error("Material Asset is Null!");
            return;
        }

        newMaterial = new Material(material);
        if (uiImage == null)
            return;

        originalMaterial = uiImage.ImageMaterial;
        uiImage.Type = UIImage.ImageType.Material;
        uiImage.ImageMaterial = newMaterial;
        if (handleImageVisibility)
            uiImage.Visibility = UIElement.VisibilityType.Visible;

        onLoaded?.Invoke();
    }
}
