namespace Dravon;

/// <summary>Somebody who can tell how many of the routines that it started are still running.</summary>
public interface ICoroutineManager
{
    int RunningCoroutines();

    CoroutineManager GetCoroutineManager();
}
