namespace Dravon.Engine;

public enum PixelFormat
{
    Rgba32,

    /// <summary>One byte of opacity; the colour is white.</summary>
    Alpha8,
}

public enum Wrap
{
    Clamp,
    Repeat,
}

/// <summary>
/// A picture for materials. Its bottom row comes first and lies at v = 0. Colours are not multiplied by alpha.
/// </summary>
public partial class Texture : EngineObject
{
    byte[]? pixels;

    // What comes from a file stays packed: it is hardly ever read, and the device has its own copy.
    byte[]? packed;
    RectInt unapplied;

    public Texture(int width, int height, PixelFormat format = PixelFormat.Rgba32)
    {
        (Width, Height, Format) = (Math.Max(width, 1), Math.Max(height, 1), format);
    }

    public int Width { get; private set; }

    public int Height { get; private set; }

    public PixelFormat Format { get; }

    public Wrap Wrap { get; set => Reshape(ref field, value); }

    /// <summary>It has smaller copies of itself, so that it does not flicker when it is drawn small.</summary>
    public bool Mipmaps { get; set => Reshape(ref field, value); }

    /// <summary>Off, its pixels can be neither read nor changed. Pictures of the content begin so.</summary>
    public bool Readable { get; set => Reshape(ref field, value); } = true;

    /// <summary>What its pixels take of the game's own memory.</summary>
    internal long Weight => (pixels?.Length ?? 0) + (packed?.Length ?? 0)
        + (decoding is { IsCompletedSuccessfully: true } made ? made.Result.Sum(level => (long)level.Length) : 0);

    int PixelBytes => Format == PixelFormat.Alpha8 ? 1 : 4;

    RectInt Whole => new(0, 0, Width, Height);

    /// <returns>Null for bytes that are no whole picture.</returns>
    public static Texture? FromImage(ReadOnlySpan<byte> file, bool mipmaps = false)
    {
        if (ImageFile.Decode(file) is not var (width, height, rows))
            return null;

        var texture = new Texture(width, height) { packed = file.ToArray(), Mipmaps = mipmaps };
        texture.decoding = Task.FromResult(texture.MakeLevels(rows, mipmaps));
        return texture;
    }

    /// <summary>Gives it another size. All its pixels are clear after that.</summary>
    public void Resize(int width, int height)
    {
        if (IsPage)
            DrawRecords.Invalidate();
        LeaveDevice();
        (Width, Height) = (Math.Max(width, 1), Math.Max(height, 1));
        (pixels, packed, decoding, unapplied) = (null, null, null, default);
    }

    /// <exception cref="InvalidOperationException">It is not readable.</exception>
    public Colour[] GetPixels(RectInt? part = null)
    {
        var area = Checked(part ?? Whole);
        var bytes = ReadableBytes();
        var colours = new Colour[area.Width * area.Height];
        for (var i = 0; i < colours.Length; i++)
        {
            var at = ((area.Y + i / area.Width) * Width + area.X + i % area.Width) * PixelBytes;
            colours[i] = Format == PixelFormat.Alpha8
                ? Colour.FromBytes(255, 255, 255, bytes[at])
                : Colour.FromBytes(bytes[at], bytes[at + 1], bytes[at + 2], bytes[at + 3]);
        }

        return colours;
    }

    public Colour GetPixel(int x, int y) => GetPixels(new RectInt(x, y, 1, 1))[0];

    /// <summary>Shown after <see cref="Apply"/>.</summary>
    public void SetPixels(ReadOnlySpan<Colour> colours, RectInt? part = null)
    {
        var rows = new byte[colours.Length * PixelBytes];
        for (var i = 0; i < colours.Length; i++)
        {
            if (Format == PixelFormat.Alpha8)
                rows[i] = (byte)(colours[i].ToRgba8() >> 24);
            else
                BitConverter.TryWriteBytes(rows.AsSpan(i * 4), colours[i].ToRgba8());
        }

        SetBytes(part ?? Whole, rows);
    }

    /// <summary>Shown after <see cref="Apply"/>.</summary>
    /// <param name="rows">In the texture's format, the lowest row first, without gaps.</param>
    public void SetBytes(RectInt part, ReadOnlySpan<byte> rows)
    {
        var line = Checked(part).Width * PixelBytes;
        ArgumentOutOfRangeException.ThrowIfLessThan(rows.Length, line * part.Height, nameof(rows));
        var bytes = ReadableBytes();
        for (var y = 0; y < part.Height; y++)
            rows.Slice(y * line, line).CopyTo(bytes.AsSpan(((part.Y + y) * Width + part.X) * PixelBytes));
        unapplied = Union(unapplied, part);
    }

    public void Apply() => (stale, unapplied) = (Union(stale, unapplied), default);

    /// <summary>Copies a part of a target into this texture's lower left corner, and applies it.</summary>
    public void Read(RenderTarget from, RectInt part)
    {
        var (x, y) = (Math.Clamp(part.X, 0, from.Width), Math.Clamp(part.Y, 0, from.Height));
        var width = Math.Clamp(part.Width, 0, Math.Min(Width, from.Width - x));
        var height = Math.Clamp(part.Height, 0, Math.Min(Height, from.Height - y));
        if (Format == PixelFormat.Rgba32)
            SetBytes(new RectInt(0, 0, width, height), from.ReadBack(new RectInt(x, y, width, height)));
        else
            SetPixels(from.GetPixels(new RectInt(x, y, width, height)), new RectInt(0, 0, width, height));
        Apply();
    }

    public byte[] ToPng()
    {
        if (Format == PixelFormat.Rgba32)
            return ImageFile.EncodePng(Width, Height, ReadableBytes());

        var coloured = new Texture(Width, Height);
        coloured.SetPixels(GetPixels());
        return coloured.ToPng();
    }

    internal static Texture FromFile(ContentFile file)
    {
        if (ImageFile.SizeOfPng(file.Bytes) is not var (width, height))
        {
            file.Error("it is no PNG file");
            return StandIn.Picture();
        }

        var texture =
            new Texture(width, height) { Name = file.Name, packed = file.Bytes, Mipmaps = true, Readable = false };
        if (Window.Display != Display.None)
            texture.decoding = Task.Run(() => texture.MakeLevels(texture.Unpack(file.Bytes), mipmaps: true));
        if (GameLoop.Hurried && !Clock.IsSet && width * height >= LargePixels)
            Expected.Enqueue(texture);
        return texture;
    }

    protected override void OnDestroyed() => Resize(Width, Height);

    private protected virtual byte[] ReadableBytes()
    {
        if (!Readable)
            throw new InvalidOperationException($"{this} is not readable.");

        pixels ??= packed == null ? new byte[Width * Height * PixelBytes] : Unpack(packed);
        (packed, decoding) = (null, null);
        return pixels;
    }

    static RectInt Union(RectInt a, RectInt b)
    {
        if (a.Width == 0 || b.Width == 0)
            return a.Width == 0 ? b : a;

        var (x, y) = (Math.Min(a.X, b.X), Math.Min(a.Y, b.Y));
        return new RectInt(x, y, Math.Max(a.XMax, b.XMax) - x, Math.Max(a.YMax, b.YMax) - y);
    }

    RectInt Checked(RectInt part) =>
        part is { X: >= 0, Y: >= 0, Width: >= 0, Height: >= 0 } && part.XMax <= Width && part.YMax <= Height
            ? part
            : throw new ArgumentOutOfRangeException(nameof(part), $"{part} is not inside {this}.");

    byte[] Unpack(byte[] file)
    {
        if (ImageFile.Decode(file) is var (_, _, rows))
            return rows;

        Log.Error($"The picture {Name} is damaged.");
        return StandIn.Checks(Width, Height);
    }

    void Reshape<T>(ref T setting, T value)
    {
        if (EqualityComparer<T>.Default.Equals(setting, value))
            return;

        var wasPage = IsPage;
        setting = value;
        LeaveDevice();
        if (wasPage || IsPage)
            DrawRecords.Invalidate();
    }
}
