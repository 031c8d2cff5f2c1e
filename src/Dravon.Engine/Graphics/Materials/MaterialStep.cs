using System.Linq.Expressions;

namespace Dravon.Engine;

/// <summary>
/// A shader's value as a step in a path of members, as in "material._TintColor.A". A path is made before any material
/// is known, so the name tells the type: a colour if it says so, a texture's scale and offset, or else one number.
/// </summary>
sealed record MaterialStep : Accessor.Step
{
    public MaterialStep(string name)
        : base(TypeOf(name), null, Shader.Id(name))
    {
    }

    public override object Read(object holder)
    {
        var numbers = ((Material)holder).GetVector(Index);
        return Type == typeof(float) ? numbers.X : Type == typeof(Colour) ? (Colour)numbers : (object)numbers;
    }

    public override object Write(object holder, object? value)
    {
        ((Material)holder).Set(Index, value switch
        {
            Colour colour => (Vector4)colour,
            Vector4 numbers => numbers,
            _ => new Vector4(Convert.ToSingle(value), 0, 0, 0),
        });
        return holder;
    }

    public override Expression Assign(Expression holder, Expression value) =>
        Expression.Call(holder, typeof(Material).GetMethod(nameof(Material.Set), [typeof(int), Type])!,
            Expression.Constant(Index), value);

    public override Expression On(Expression holder)
    {
        var getter = Type == typeof(float) ? nameof(Material.GetFloat)
            : Type == typeof(Colour) ? nameof(Material.GetColour)
            : nameof(Material.GetVector);
        return Expression.Call(holder, typeof(Material).GetMethod(getter, [typeof(int)])!, Expression.Constant(Index));
    }

    static Type TypeOf(string name) =>
        name.Contains("Color") ? typeof(Colour)
        : name.EndsWith(ShaderSource.ScaleSuffix, StringComparison.Ordinal) ? typeof(Vector4)
        : typeof(float);
}
