namespace Dravon;

/// <summary>An element's emblem. It stands wherever one chooses by elements, for not everybody can tell their colours.</summary>
public static class ElementEmblem
{
    extension(UIImage image)
    {
        /// <summary>What has no element shows no emblem.</summary>
        public void ShowElement(DamageElement element)
        {
            MenuMode_Helpers.GetDamageSpriteAndColour(element, out var emblem, out _);
            image.AtlasSprite = emblem;
            image.SetDrawn(element != DamageElement.Undefined);
        }
    }
}
