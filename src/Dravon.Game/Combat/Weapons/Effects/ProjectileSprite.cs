namespace Dravon;

/// <summary>A shot that is a flat picture. Each weapon chooses the picture and the colour by their names.</summary>
public class ProjectileSprite : Script
{
    public SpriteRenderer? SpriteRenderer;
    public List<Colour> Colors = [];
    public List<Sprite?> Sprites = [];

    /// <summary>One name for each colour or sprite; if the numbers differ, none is found.</summary>
    public List<string> ColorNames = [], SpriteNames = [];

    /// <summary>An unknown name leaves what was there, and a scale of 0 counts as 1.</summary>
    public void SetParticleSprite(string sprite, string color, float scale)
    {
        if (SpriteRenderer == null)
            return;

        if (Colors.Count == ColorNames.Count && ColorNames.IndexOf(color) is >= 0 and var colour)
            SpriteRenderer.Colour = Colors[colour];
        if (Sprites.Count == SpriteNames.Count && SpriteNames.IndexOf(sprite) is >= 0 and var picture)
            SpriteRenderer.Sprite = Sprites[picture];
        Transform.LocalScale = new Vector3(scale == 0 ? 1 : scale);
    }
}

/// <summary>A flat shot that flickers through several pictures.</summary>
public sealed class ProjectileSpriteSwitcher : ProjectileSprite
{
    public List<Sprite?> SpriteSwitches = [];

    /// <summary>The range of the time for which a picture stays.</summary>
    public float SwitchRateMin = 0.2f, SwitchRateMax = 0.5f;

    float switchTimer;
    int spriteIndex;

    protected override void OnStep()
    {
        if (SpriteSwitches.Count == 0 || (switchTimer -= Clock.Delta) > 0)
            return;

        (switchTimer, spriteIndex) =
            (Rng.Range(SwitchRateMin, SwitchRateMax), (spriteIndex + 1) % SpriteSwitches.Count);
        SpriteRenderer.Alive?.Sprite = SpriteSwitches[spriteIndex];
    }
}
