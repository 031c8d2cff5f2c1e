using System.Globalization;
using System.Reflection;
using Dravon.Bench;

CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;

// Nothing of the bench may run before a start, and the search below loads all its classes.
if (args is [var name] && WindowBench.Named(name) is { } start)
{
    start();
    return 0;
}

var measurements = (
    from type in Assembly.GetExecutingAssembly().GetTypes()
    from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
    let mark = method.GetCustomAttribute<MeasurementAttribute>()
    where mark != null
    select (mark.Name, method)).ToDictionary();

if (args.Length == 0 || !measurements.TryGetValue(args[0], out var chosen))
{
    Console.Error.WriteLine($"bench/run NAME [NUMBER], where NAME is one of: {string.Join(' ', measurements.Keys.Order())}");
    return 2;
}

var arguments = chosen.GetParameters()
    .Select((parameter, i) => i + 1 < args.Length ? Convert.ChangeType(args[i + 1], parameter.ParameterType) : Type.Missing);
chosen.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [.. arguments], null);
return 0;
