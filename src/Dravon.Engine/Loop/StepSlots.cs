/*
 * Keeps a script's index in the StepList of each hook, with -1 for none, since 0 is a real index.
 */
using System.Runtime.CompilerServices;

namespace Dravon.Engine;

/// <summary>One number for each <see cref="StepHook"/>.</summary>
[InlineArray(3)]
struct StepSlots
{
    int first;

    public static StepSlots None
    {
        get
        {
            var slots = default(StepSlots);
            ((Span<int>)slots).Fill(-1);
            return slots;
        }
    }
}
