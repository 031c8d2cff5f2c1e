namespace Dravon.Engine;

/// <summary>The moments of a step at which routines go on.</summary>
enum RoutinePhase
{
    Fixed,
    Step,
    EndOfFrame,
}
