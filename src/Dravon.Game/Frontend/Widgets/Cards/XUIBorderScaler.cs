namespace Dravon;

/// <summary>Scales the face of a card tile, borders, badges and letters as one, to the size of its element.</summary>
public sealed class XUIBorderScaler : Script
{
    public void Apply()
    {
        if (Get<UIControl>().Alive is not { } tile || Host.Below<UIGrid>().Alive is not { } face)
            return;

        if (!float.IsNaN(tile.Width + tile.Height))
            face.Scale = new(tile.Width / face.Width, tile.Height / face.Height);
    }

    protected override void OnEnabled() => Apply();
}
