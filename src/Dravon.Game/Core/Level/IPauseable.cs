namespace Dravon;

/// <summary>A component that must hear when play freezes and when it goes on.</summary>
public interface IPauseable
{
    void OnPause(bool doPause);
}
