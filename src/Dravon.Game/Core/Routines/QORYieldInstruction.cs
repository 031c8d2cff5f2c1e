namespace Dravon;

/// <summary>A wait that holds its routines for as long as somebody keeps its flag set.</summary>
public class QORYieldInstruction(string iid = "") : Wait
{
    bool asyncOpWaiting;

    public string Iid => iid;

    public bool KeepWaiting => asyncOpWaiting;

    public override bool Holds => asyncOpWaiting;

    public void SetWaiting() => asyncOpWaiting = true;

    public void ClearWaiting() => asyncOpWaiting = false;
}
