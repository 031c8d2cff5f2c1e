/*
 * Keeps what was set on a material in a small unsorted array with one entry per property id, and
 * turns to the shader for the rest. String overloads turn the name into an id first; value setters
 * then end in Store, while number getters go through TryGet, which falls back to the default that
 * the shader declares. Changes to values, shader, queue or keywords raise Version, which also
 * calls DrawRecords.NoteChange. Code that alters a field directly must therefore raise Version
 * itself, as CopyFrom does.
 */
namespace Dravon.Engine;

/// <summary>A shader and a bag of values for it. It owns nothing on the device, so making one is cheap.</summary>
public sealed partial class Material : EngineObject
{
    internal static readonly int MainTextureId = Shader.Id("_MainTex");

    static readonly int ColourId = Shader.Id("_Color");
    static readonly Dictionary<string, int> ScaleIds = [];

    MaterialValue[] values = [];
    int valueCount;
    List<string>? keywords;
    Shader shader;
    int queue = -1;

    /// <param name="shader">Without one, the material shows a stand-in.</param>
    public Material(Shader? shader)
    {
        this.shader = shader.Alive ?? BuiltInMaterials.StandIn.Shader;
        Name = this.shader.Name;
    }

    public Material(Material original)
    {
        // CopyFrom sets the shader again; the compiler wants this non-nullable field assigned in
        // the constructor itself. Owner is not copied.
        shader = original.shader;
        Name = original.Name;
        CopyFrom(original);
    }

    /// <summary>Values are kept by name when it changes, also those that the new shader lacks.</summary>
    public Shader Shader
    {
        get => shader;
        set
        {
            shader = value.Alive ?? BuiltInMaterials.StandIn.Shader;
            Version++;
        }
    }

    /// <summary>Lower queues are drawn first. Setting -1 returns to the shader's own.</summary>
    public int Queue
    {
        // Any negative number, not just -1, gives the shader's queue, and that answer follows a
        // later change of shader.
        get => queue < 0 ? shader.Source.Queue : queue;
        set
        {
            queue = value;
            Version++;
        }
    }

    /// <summary>The material's own list. Ask for it anew for each change: the asking is what is noticed.</summary>
    public List<string> Keywords
    {
        // Even a plain read counts as a change and may create the list. HasKeyword looks at the
        // field instead, so code that only asks should use that.
        get
        {
            Version++;
            return keywords ??= [];
        }
        set
        {
            // Without this, assigning the material's own list would clear it before it could be
            // copied. Another list is copied word by word and never shared.
            if (value == keywords)
                return;

            Keywords.Clear();
            Keywords.AddRange(value);
        }
    }

    public Colour Colour
    {
        // White appears only if the colour is neither set nor declared. A shader that declares
        // _Color without numbers gives zero in all four parts, not white.
        get => TryGet(ColourId, out var value) ? value.Numbers : Colour.White;
        set => Set(ColourId, value);
    }

    public Texture? MainTexture
    {
        get => GetTexture(MainTextureId);
        set => Set(MainTextureId, value);
    }

    public Vector2 MainOffset
    {
        get => GetOffset("_MainTex");
        set => SetOffset("_MainTex", value);
    }

    public Vector2 MainScale
    {
        get => GetScale("_MainTex");
        set => SetScale("_MainTex", value);
    }

    /// <summary>The renderer for which this private copy was made.</summary>
    internal Renderer? Owner { get; set; }

    /// <summary>Grows with every change.</summary>
    internal int Version
    {
        get;
        private set
        {
            // The initial 1 goes straight to the backing field, so only later raises reach
            // DrawRecords.
            field = value;
            DrawRecords.NoteChange();
        }
    } = 1;

    /// <summary>Takes over shader, queue, values and keywords; the name stays.</summary>
    public void CopyFrom(Material other)
    {
        // The array is replaced only if it is too short. Copying 2 values into an array of 6
        // leaves 4 old slots behind, which valueCount hides from IndexOf.
        if (values.Length < other.valueCount)
            values = new MaterialValue[other.values.Length];
        Array.Copy(other.values, values, other.valueCount);
        (valueCount, shader, queue) = (other.valueCount, other.shader, other.queue);
        // Reads the other's field, not its property, which would raise the other's Version. The
        // setter then copies the words, so the two materials do not share a list.
        if (other.keywords != null)
            Keywords = other.keywords;
        else
            keywords?.Clear();
        Version++;
    }

    /// <summary>Whether the shader declares it.</summary>
    public bool Has(string property) => Has(Shader.Id(property));

    /// <summary>
    /// Asks the shader's head, not the values: something set under an undeclared name still gives
    /// false.
    /// </summary>
    public bool Has(int property) => shader.Source.Find(property) is { Global: false };

    public bool HasKeyword(string keyword) => keywords != null && keywords.Contains(keyword);

    public void Set(string property, float value) => Set(Shader.Id(property), value);

    public void Set(string property, Vector4 value) => Set(Shader.Id(property), value);

    public void Set(string property, Colour value) => Set(Shader.Id(property), value);

    public void Set(string property, Texture? value) => Set(Shader.Id(property), value);

    /// <summary>
    /// A single number lives in X with the rest zero, which is where GetFloat looks for it.
    /// </summary>
    public void Set(int property, float value) => Set(property, new Vector4(value, 0, 0, 0));

    public void Set(int property, Colour value) => Set(property, (Vector4)value);

    public void Set(int property, Vector4 value) => Store(new MaterialValue(property, value, null));

    /// <summary>
    /// Setting null stores an entry without a texture; it does not remove the entry.
    /// </summary>
    public void Set(int property, Texture? value) => Store(new MaterialValue(property, default, value));

    public float GetFloat(string property) => GetVector(property).X;

    public float GetFloat(int property) => GetVector(property).X;

    public Colour GetColour(string property) => GetVector(property);

    public Colour GetColour(int property) => GetVector(property);

    public Vector4 GetVector(string property) => GetVector(Shader.Id(property));

    /// <returns>What was set, else the shader's default, else zero.</returns>
    public Vector4 GetVector(int property) => TryGet(property, out var value) ? value.Numbers : default;

    public Texture? GetTexture(string property) => GetTexture(Shader.Id(property));

    /// <summary>
    /// Looks only at what was set. The shader's DefaultTexture is not consulted, so a declared but
    /// unset texture gives null.
    /// </summary>
    public Texture? GetTexture(int property) => IndexOf(property) is >= 0 and var at ? values[at].Texture.Alive : null;

    public Vector2 GetScale(string texture) => Placement(texture).AsVector2();

    public Vector2 GetOffset(string texture) => new(Placement(texture).Z, Placement(texture).W);

    /// <summary>
    /// Scale and offset share one vector, scale in X and Y, offset in Z and W. Each setter rewrites
    /// the whole and keeps the other half: scale (2, 2) on an untouched texture stores (2, 2, 0,
    /// 0).
    /// </summary>
    public void SetScale(string texture, Vector2 scale) =>
        Set(ScaleId(texture), Placement(texture) with { X = scale.X, Y = scale.Y });

    public void SetOffset(string texture, Vector2 offset) =>
        Set(ScaleId(texture), Placement(texture) with { Z = offset.X, W = offset.Y });

    /// <summary>
    /// Destruction counts as a change, so DrawRecords hears of it too.
    /// </summary>
    protected override void OnDestroyed() => Version++;

    /// <summary>
    /// Remembers the id by the texture's name, which saves joining the two strings on each call.
    /// </summary>
    static int ScaleId(string texture)
    {
        if (!ScaleIds.TryGetValue(texture, out var id))
            ScaleIds[texture] = id = Shader.Id(texture + ShaderSource.ScaleSuffix);
        return id;
    }

    Vector4 Placement(string texture) => TryGet(ScaleId(texture), out var value) ? value.Numbers : new(1, 1, 0, 0);

    /// <summary>
    /// True means set or declared, not necessarily set. For a declared default the entry is made on
    /// the spot and its Texture is null.
    /// </summary>
    bool TryGet(int id, out MaterialValue value)
    {
        if (IndexOf(id) is >= 0 and var at)
        {
            value = values[at];
            return true;
        }

        var declared = shader.Source.Find(id);
        value = new MaterialValue(id, declared?.Default ?? default, null);
        return declared != null;
    }

    /// <summary>
    /// Stops at valueCount, since slots beyond it may hold leftovers from before a CopyFrom.
    /// </summary>
    int IndexOf(int id)
    {
        for (var i = 0; i < valueCount; i++)
        {
            if (values[i].Id == id)
                return i;
        }

        return -1;
    }

    void Store(MaterialValue value)
    {
        // An equal value returns early without raising Version, so setting the same colour again
        // and again is no change. A first set is one, even if it equals the shader's default.
        var at = IndexOf(value.Id);
        if (at >= 0 && values[at] == value)
            return;

        if (at < 0)
        {
            // Grows by three at a time: 0, 3, 6.
            if (valueCount == values.Length)
                Array.Resize(ref values, valueCount + 3);
            at = valueCount++;
        }

        values[at] = value;
        Version++;
    }
}
