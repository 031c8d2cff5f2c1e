/*
 * Calls a component's method by its exact name, passing on at most one argument. Call looks up the
 * methods of the component's class, which FindAll gathers once by reflection, lets Choose rank the
 * overloads and invokes the best. Steps that a script's method returns are handed to that script
 * to run.
 */
using System.Reflection;

namespace Dravon.Engine;

/// <summary>Finds and calls the methods that may be called by name.</summary>
static class CallTable
{
    static readonly Dictionary<Type, ILookup<string, Callable>> ByClass = [];

    /// <returns>Whether the component has such a method.</returns>
    public static bool Call(Component component, string name, object? argument)
    {
        var type = component.GetType();
        if (!ByClass.TryGetValue(type, out var methods))
            ByClass[type] = methods = FindAll(type);

        // Contains comes first: a missing name gives an empty sequence, which need not be a list,
        // while a found group is one.
        if (!methods.Contains(name) || Choose((IList<Callable>)methods[name], argument) is not { } method)
            return false;

        try
        {
            // Only a different primitive gets as far as ChangeType, which rounds: 2.7 arrives as 3
            // in an int. An overflow throws, is logged below and still counts as a call.
            var result = method.Takes == null
                ? method.Invoker.Invoke(component)
                : method.Invoker.Invoke(component, method.Takes.IsInstanceOfType(argument) || argument == null
                    ? argument
                    : Convert.ChangeType(argument, method.Takes));
            if (result is Steps steps && component is Script script)
                script.Run(steps);
        }
        catch (Exception e)
        {
            Log.Error($"{component}: {name}", e);
        }

        return true;
    }

    // The one that takes the argument as it is; else one that takes another kind of number; else one that takes
    // nothing.
    static Callable? Choose(IList<Callable> overloads, object? argument)
    {
        Callable? best = null;
        var bestFit = 0;
        for (var i = 0; i < overloads.Count; i++)
        {
            var fit = overloads[i].Takes switch
            {
                null => argument == null ? 4 : 1,
                var takes when argument == null => takes.IsValueType ? 0 : 3,
                var takes when takes.IsInstanceOfType(argument) => 3,
                var takes => takes.IsPrimitive && argument.GetType().IsPrimitive ? 2 : 0,
            };
            // Fit 0 is never chosen. On a tie the first wins, which is the derived class's method,
            // as Lineage starts there. For an int 5, M(float) scores 2 and beats M() with 1.
            if (fit > bestFit)
                (best, bestFit) = (overloads[i], fit);
        }

        return best;
    }

    static ILookup<string, Callable> FindAll(Type type) => MemberTable.Lineage(type)
        .SelectMany(declarer => declarer.GetMethods(MemberTable.Declared))
        .Where(method => method.IsDefined(typeof(CallableAttribute)) && method.GetParameters().Length <= 1)
        .ToLookup(
            method => method.Name,
            method =>
                new Callable(MethodInvoker.Create(method), method.GetParameters().FirstOrDefault()?.ParameterType));

    sealed record Callable(MethodInvoker Invoker, Type? Takes);
}
