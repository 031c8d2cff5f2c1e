/*
 * Condenses a material into the look that the drawer reads: its shader source, keyword bits,
 * values for each slot and two hashes. Look keeps the result and has RenewLook rebuild it once the
 * material's version or the epoch of the draw records has moved on. ValueFor decides which value a
 * property gets.
 */
using System.Runtime.Intrinsics;

namespace Dravon.Engine;

public sealed partial class Material
{
    MaterialLook look;
    int lookVersion, lookEpoch;

    /// <summary>What the drawer needs of it, worked out again after each change.</summary>
    internal ref readonly MaterialLook Look
    {
        get
        {
            if (lookVersion != Version || lookEpoch != DrawRecords.Epoch)
                RenewLook();
            return ref look;
        }
    }

    /// <summary>The value that a shader gets for one of its properties.</summary>
    internal MaterialValue ValueFor(ShaderProperty property)
    {
        // A property whose keyword is off yields zeros and no texture, whatever the material
        // holds. A global one never takes the material's own value, only the shared one or the
        // default.
        if (property.When != null && !HasKeyword(property.When))
            return default;
        if (property.Global && Shader.TryGetGlobal(property.Id, out var global))
            return global;
        return !property.Global && IndexOf(property.Id) is >= 0 and var at
            ? values[at]
            : new MaterialValue(property.Id, property.Default, null);
    }

    static ulong Mix(ulong hash, ulong more)
    {
        hash = (hash ^ more) * 0x9E3779B97F4A7C15;
        return hash ^ (hash >> 29);
    }

    void RenewLook()
    {
        (lookVersion, lookEpoch) = (Version, DrawRecords.Epoch);
        // The plainer shader stands in only while it is alive; keywords and properties are then
        // read by its source, but still answered by this material.
        var drawnBy = shader;
        if (Quality.Software && shader.Source.Plain is { } plain)
            drawnBy = Shader.Named(plain).Alive ?? shader;

        var source = drawnBy.Source;
        look = new MaterialLook { Source = source };
        for (var i = 0; i < source.Keywords.Count; i++)
            look.Keywords |= HasKeyword(source.Keywords[i]) ? 1 << i : 0;

        var hash = Mix((ulong)drawnBy.Id, (ulong)look.Keywords << 32);
        Texture? main = null;
        for (var i = 0; i < source.Properties.Count; i++)
        {
            var property = source.Properties[i];
            if (property.Global)
                continue;

            var value = ValueFor(property);
            var bits = value.Numbers.AsVector128().AsUInt64();
            // Values for each slot stay out of the hash, so materials that differ only in them
            // hash alike. The main texture is held back, to be mixed in last.
            if (property.EachSlot >= 0)
                look.Each[property.EachSlot] = value.Numbers;
            else if (property.Id == MainTextureId)
                main = value.Texture.Alive;
            else
                hash = Mix(Mix(Mix(hash, bits[0]), bits[1]), (ulong)(value.Texture.Alive?.Id ?? 0));
        }

        look.Hash = Mix(hash, (ulong)(main.Alive?.Id ?? 0));
        look.Page = source.TakesPages && main != null && main.IsPage ? main : null;
        // The page's shape replaces the texture's id here, so materials whose textures lie on
        // different pages of one shape differ in Hash but can agree in PooledHash.
        look.PooledHash = look.Page == null ? look.Hash : Mix(hash, (ulong)look.Page.PageShape << 32);
    }
}
