namespace ExampleNS;

/// <summary>Placed in a scene, shows in the log how a record and an array go to JSON and back.</summary>
public sealed class Example : Script
{
    protected override void OnStarted()
    {
        var record = RoundTrip(new ExampleClass { Id = 1234, Name = "SampleClass" });
        Log.Info($"id={record.Id} name={record.Name}");
        Log.Info(ToString(RoundTrip<int[][]?[]>([[[1], [2, 3]], [[4, 5, 6]], null])));
    }

    static T RoundTrip<T>(T value)
    {
        var json = Json.Write(value);
        Log.Info(json);
        return Json.Read<T>(json);
    }

    static string ToString(object? value) => value switch
    {
        null => "null",
        Array items => $"{{{string.Join(',', items.Cast<object?>().Select(ToString))}}}",
        _ => $"{value}",
    };

    sealed class ExampleClass
    {
        public int Id;
        public string Name = "";
    }
}
