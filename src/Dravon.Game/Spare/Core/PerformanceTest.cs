/*
 * Measures how long QORJson takes to write and read small records of different types. OnStarted
 * runs the whole test at once: for each type Test1 fills a record with random data, and
 * TimeBothWays times the writing and then the reading. Stopwatch adds a line per measurement to
 * resultText, which goes to the log in one piece at the end.
 */
using System.Text;

namespace Dravon;

/// <summary>Placed in a scene, times the writing and reading of JSON and reports to the log.</summary>
public sealed class PerformanceTest : Script
{
    const int Repeats = 5000;
    /// <summary>
    /// Goes into both the calls and the result lines, so the label always matches the serializer
    /// that was timed.
    /// </summary>
    const QORJson.JsonLib Serializer = QORJson.JsonLib.ReflectionJson;

    public delegate T GenerateFunc<out T>();

    public enum EnumA
    {
        ABC,
        DEF,
        GHI,
        JKLMN,
        OPQRST,
        UVWXWZ,
    }

    /// <summary>
    /// Shared by all the measurements of a run, and cleared at the start of the next.
    /// </summary>
    readonly StringBuilder resultText = new();

    /// <summary>Letters of both cases and digits.</summary>
    public static string GenerateRandomText(int length) => new(Generate(length, () => (char)(Rng.Range(0, 3) switch
    {
        0 => Rng.Range('a', 'z' + 1),
        1 => Rng.Range('A', 'Z' + 1),
        _ => Rng.Range('0', '9' + 1),
    })));

    [Callable]
    public void TestPerformance()
    {
        resultText.Clear();
        // The fixed seed gives each run the same data. The tests draw from one sequence, so adding
        // or moving one changes the values of those after it.
        Rng.Seed(12345);
        Test1<IntClass, int>("int", () => Rng.Range(-10000, 10000));
        Test1<FloatClass, float>("float", () => Rng.Value);
        Test1<BoolClass, bool>("bool", () => Rng.Range(0, 2) == 0);
        Test1<Vector3Class, Vector3>("Vector3", () => new Vector3(Rng.Value, Rng.Value, Rng.Value));
        Test1<StringClass, string>("string", () => GenerateRandomText(100));
        // The upper bound is left out, so this draws 0 to 5, the six values of EnumA. It must grow
        // with the enum.
        Test1<EnumClass, EnumA>("enum", () => (EnumA)Rng.Range(0, 6));
        Test1<ClassAClass, ClassA>("UserDefineClassA", ClassA.Generate);
        Log.Info(resultText.ToString());
    }

    /// <summary>Times a record of one value.</summary>
    public void Test1<T, TValue>(string name, GenerateFunc<TValue> generate) where T : Holder<TValue>, new() =>
        TimeBothWays(name, new T { Value = generate() });

    /// <summary>Times a record of a thousand values.</summary>
    public void Test2<T>(string name, GenerateFunc<T> generate) =>
        TimeBothWays(name, new ArrayClass<T> { Array = Generate(1000, generate) });

    /// <summary>
    /// Seven types, two directions and 5000 repeats make 70,000 timed calls before this returns.
    /// </summary>
    protected override void OnStarted() => TestPerformance();

    static T[] Generate<T>(int count, GenerateFunc<T> generate) =>
        [.. Enumerable.Range(0, count).Select(_ => generate())];

    void TimeBothWays<T>(string name, T holder)
    {
        Stopwatch($"{Serializer},s,{name}", () => QORJson.ToJson(holder, Serializer));
        // Made once more outside the timing, so that the reading has its input and its time covers
        // reading alone.
        var json = QORJson.ToJson(holder, Serializer);
        Stopwatch($"{Serializer},d,{name}", () => QORJson.ToObject<T>(json, Serializer));
    }

    void Stopwatch(string text, Action action)
    {
        var watch = System.Diagnostics.Stopwatch.StartNew();
        for (var i = 0; i < Repeats; i++)
            action();
        // The time is the total of all repeats in milliseconds: 250 would mean 0.05 for each call.
        // The text before it holds the serializer, s for writing or d for reading, and the type.
        resultText.AppendLine($"{text},{watch.ElapsedMilliseconds}");
    }

    /// <summary>
    /// The subclasses fix the type of the value, which gives each test a record class of its own
    /// that Test1 can create with new().
    /// </summary>
    public class Holder<T>
    {
        public T? Value;
    }

    public sealed class IntClass : Holder<int>;

    public sealed class FloatClass : Holder<float>;

    public sealed class BoolClass : Holder<bool>;

    public sealed class Vector3Class : Holder<Vector3>;

    public sealed class StringClass : Holder<string>;

    public sealed class EnumClass : Holder<EnumA>;

    public sealed class ClassAClass : Holder<ClassA>;

    public sealed class ArrayClass<T>
    {
        public T[] Array = [];
    }

    public sealed class ClassA
    {
        public int IntValueA, IntValueB;
        public bool BoolValue;
        public string StringValueA = "", StringValueB = "";
        public float FloatValue;
        public List<string> StringList = [];
        public List<int> IntList = [];

        /// <summary>
        /// The lists need the outer class's name before Generate, because this method hides the one
        /// that takes a count.
        /// </summary>
        public static ClassA Generate() => new()
        {
            IntValueA = Rng.Range(-100, 100),
            IntValueB = Rng.Range(-1000, 1000),
            BoolValue = Rng.Range(0, 2) == 0,
            StringValueA = GenerateRandomText(10),
            StringValueB = GenerateRandomText(100),
            FloatValue = Rng.Value,
            StringList = [.. PerformanceTest.Generate(10, () => GenerateRandomText(10))],
            IntList = [.. PerformanceTest.Generate(10, () => Rng.Range(-10, 10))],
        };
    }
}
