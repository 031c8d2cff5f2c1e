/*
 * Computes adjusted rectangles, takes matrices apart, compares arrays and reads types and
 * properties by reflection, all without shared state. Scaling a rectangle goes through the same
 * shrinking as a fixed margin, with a negative margin when it grows. The reflection methods leave
 * out what they cannot use: types that fail to load, and properties without a matching value.
 */
using System.Reflection;

namespace Dravon;

public static partial class Helper
{
    /// <summary>
    /// Compared with squared distances, so points closer than about 0.00001 are the same.
    /// </summary>
    const float SamePointSquared = 9.99999944e-11f;

    public static Rect ShrinkRect(Rect rect, float xy) => ShrinkRect(rect, xy, xy);

    /// <summary>
    /// The margin comes off both sides: width 10 with dx 2 leaves 6, and dx -2 gives 14.
    /// </summary>
    public static Rect ShrinkRect(Rect rect, float dx, float dy) =>
        new(rect.X + dx, rect.Y + dy, rect.Width - 2 * dx, rect.Height - 2 * dy);

    public static Rect OffsetRect(Rect rect, float dx, float dy) =>
        new(rect.X + dx, rect.Y + dy, rect.Width, rect.Height);

    /// <summary>Scales about the centre.</summary>
    public static Rect InflateRect(Rect rect, float scale) =>
        ShrinkRect(rect, rect.Width * (1 - scale) / 2, rect.Height * (1 - scale) / 2);

    public static Vector3 GetTranslation(Matrix4x4 matrix) => matrix.Translation;

    /// <summary>
    /// The third row serves as the forward direction and the second as up.
    /// </summary>
    public static Quaternion GetQuaternion(Matrix4x4 matrix) => Quaternion.Look(
        new Vector3(matrix.M31, matrix.M32, matrix.M33), new Vector3(matrix.M21, matrix.M22, matrix.M23));

    public static bool ArraysEqual<T>(T[]? first, T[]? second) =>
        first == second || (first != null && second != null && first.SequenceEqual(second));

    /// <summary>Points that differ only by rounding count as equal.</summary>
    public static bool ArraysEqual(Vector2[]? first, Vector2[]? second)
    {
        // Here only two nulls are equal.
        if (first == null || second == null || first.Length != second.Length)
            return first == second;

        for (var i = 0; i < first.Length; i++)
        {
            // The negated test also catches NaN, for which every comparison is false; such an
            // array equals only itself.
            if (!(Vector2.DistanceSquared(first[i], second[i]) < SamePointSquared))
                return first == second;
        }

        return true;
    }

    /// <summary>All types of an assembly; if some cannot be loaded, the others.</summary>
    public static IEnumerable<Type> GetLoadableTypes(Assembly assembly)
    {
        ArgumentNullException.ThrowIfNull(assembly);
        try
        {
            return assembly.GetTypes();
        }
        catch (ReflectionTypeLoadException failure)
        {
            // Types holds null for each type that failed, and OfType drops those.
            return failure.Types.OfType<Type>();
        }
    }

    public static Dictionary<string, object> ToDictionary(object source) => ToDictionary<object>(source);

    /// <summary>The public properties whose values are a <typeparamref name="T"/>, by name.</summary>
    public static Dictionary<string, T> ToDictionary<T>(object? source)
    {
        if (source == null)
        {
            throw new ArgumentNullException(
                nameof(source), "Unable to convert object to a dictionary. The source object is null.");
        }

        var values = new Dictionary<string, T>();
        foreach (var property in source.GetType().GetProperties(BindingFlags.Public | BindingFlags.Instance))
        {
            // Write-only properties and indexers are ruled out before GetValue, which would throw
            // on them. A null value fails the type test, so its name is absent.
            if (property.CanRead && property.GetIndexParameters().Length == 0 && property.GetValue(source) is T value)
                values[property.Name] = value;
        }

        return values;
    }
}
