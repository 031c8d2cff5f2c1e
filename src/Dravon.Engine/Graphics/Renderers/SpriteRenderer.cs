namespace Dravon.Engine;

/// <summary>Draws one sprite in its object's x-y plane. Without a material it is blended plainly.</summary>
public sealed class SpriteRenderer : Renderer
{
    public Sprite? Sprite;
    public Colour Colour = Colour.White;

    readonly Mesh quad = new() { Dynamic = true };
    Material? shown;
    (Sprite? Sprite, Colour Colour, Material? Material, int Version) built;

    public override Box Bounds
    {
        get
        {
            var area = Sprite.Alive?.Area ?? default;
            return Box.FromCorners(area.Min.WithZ(0), area.Max.WithZ(0)).Transformed(Transform.LocalToWorld);
        }
    }

    internal override Mesh DrawnMesh => quad;

    internal override bool Prepares => true;

    /// <summary>Its material with the sprite's texture in it, so that the material itself can stay shared.</summary>
    internal override Material DrawnMaterial(int slot) => shown = shown.Alive ?? new Material(BuiltInMaterials.Flat);

    internal override void Prepare(in CameraView view)
    {
        var material = SharedMaterial.Alive ?? BuiltInMaterials.Flat;
        var wanted = (Sprite.Alive, Colour, material, material.Version);
        if (built.Equals(wanted))
            return;

        built = wanted;
        quad.Clear();
        if (Sprite == null || Sprite.Texture == null)
            return;

        DrawnMaterial(0).CopyFrom(material);
        DrawnMaterial(0).MainTexture = Sprite.Texture;
        var size = new Vector2(Sprite.Texture.Width, Sprite.Texture.Height);
        var quads = QuadBuilder.Begin();
        quads.Add(Sprite.Area, new Rect(Sprite.Pixels.Min / size, Sprite.Pixels.Size / size), Colour);
        quads.Fill(quad);
    }
}
