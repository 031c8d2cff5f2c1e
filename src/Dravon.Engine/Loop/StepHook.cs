/*
 * Picks a hook by number: the values 0 to 2 index arrays.
 */
namespace Dravon.Engine;

enum StepHook
{
    Fixed,
    Step,
    Late,
}
