/*
 * Builds a Material from the root element of an XML content file. Read finds the shader first,
 * because its declared properties decide how each attribute's text is parsed; Take then handles
 * the queue and keywords and passes other values to TakeValue. A FormatException is reported
 * against its attribute, and the rest are still read.
 */
using System.Xml.Linq;

namespace Dravon.Engine;

/// <summary>Reads a material: one element whose attributes are its shader's values.</summary>
static class MaterialReader
{
    public static Material Read(ContentFile file)
    {
        var element = file.Xml();
        var shader = Shader.Named((string?)element.Attribute("shader") ?? "");
        var material = new Material(shader) { Name = (string?)element.Attribute("name") ?? file.Name };
        if (shader == null)
            return material;

        foreach (var attribute in element.Attributes())
        {
            try
            {
                Take(material, attribute, file);
            }
            catch (FormatException e)
            {
                file.Error(attribute, $"{attribute.Name}: {e.Message}");
            }
        }

        // Waits until the loop is over, since the attribute for the main texture may come after
        // this one. The mode is set on the texture itself, not on the material.
        if ((string?)element.Attribute("wrap") is { } wrap)
            material.MainTexture.Alive?.Wrap = (Wrap)new ValueReader(file).Parse(typeof(Wrap), wrap)!;
        return material;
    }

    static void Take(Material material, XAttribute attribute, ContentFile file)
    {
        var (name, text) = (attribute.Name.LocalName, attribute.Value);
        if (name == "queue")
            material.Queue = int.Parse(text);
        else if (name == "keywords")
            material.Keywords.AddRange(text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries));
        else if (name is not ("shader" or "name" or "wrap"))
            TakeValue(material, attribute, file);
    }

    static void TakeValue(Material material, XAttribute attribute, ContentFile file)
    {
        var (id, text) = (Shader.Id(attribute.Name.LocalName), attribute.Value);
        // A texture's scale and offset can be given too, as in _MainTex_ST="2 2 0 0", because the
        // head's parser declares that vector along with each texture.
        switch (material.Shader.Source.Find(id)?.Kind)
        {
            case null:
                throw new FormatException($"{material.Shader.Name} has no such value");
            case ShaderPropertyKind.Colour:
                material.Set(id, Colour.Parse(text));
                break;
            case ShaderPropertyKind.Vector:
                material.Set(id, new Vector4(NumberList.Parse(text, 4)));
                break;
            case ShaderPropertyKind.Float:
                material.Set(id, NumberList.Parse(text, 1)[0]);
                break;
            case ShaderPropertyKind.Texture:
                var texture = Packaged.Named<Texture>(text);
                if (texture == null)
                    file.Error(attribute, $"there is no picture \"{text}\"");
                material.Set(id, texture.Alive ?? StandIn.Picture());
                break;
        }
    }
}
