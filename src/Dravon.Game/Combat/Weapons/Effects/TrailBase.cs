namespace Dravon;

/// <summary>A streak behind a moving object. It is as wide as it is along the object's y.</summary>
public abstract class TrailBase : Script, IPoolRecycleable
{
    public Material? Material;

    /// <summary>From the head to the end. One colour alone fades out, one width alone stays.</summary>
    public List<Colour> Colors = [];

    /// <inheritdoc cref="Colors"/>
    public List<float> Widths = [];

    /// <param name="age">0 at the head, 1 at the end.</param>
    public Colour ColourAt(float age)
    {
        if (Colors.Count < 2)
            return Colour.Lerp(Colors.Count == 0 ? Colour.White : Colors[0], Colour.Clear, age);

        var (index, share) = Between(Colors.Count, age);
        return Colour.Lerp(Colors[index], Colors[index + 1], share);
    }

    /// <inheritdoc cref="ColourAt"/>
    public float WidthAt(float age)
    {
        if (Widths.Count < 2)
            return Widths.Count == 0 ? 1 : Widths[0];

        var (index, share) = Between(Widths.Count, age);
        return Maths.Lerp(Widths[index], Widths[index + 1], share);
    }

    /// <summary>Forgets where the object has been.</summary>
    public abstract void WarmStart();

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start() => WarmStart();

    public virtual void PoolObject_OnDestroy()
    {
    }

    protected Point Here() => new(Clock.Now, Transform.Position, Transform.Rotation);

    static (int Index, float Share) Between(int count, float age)
    {
        var place = Maths.Clamp01(age) * (count - 1);
        var index = Math.Min((int)place, count - 2);
        return (index, place - index);
    }

    protected readonly record struct Point(double TimeCreated, Vector3 Position, Quaternion Rotation)
    {
        public float TimeAlive => (float)(Clock.Now - TimeCreated);

        public (Vector3 Upper, Vector3 Lower) Edges(float width)
        {
            var half = Rotation * new Vector3(0, width / 2, 0);
            return (Position + half, Position - half);
        }
    }
}
