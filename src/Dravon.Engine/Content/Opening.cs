namespace Dravon.Engine;

/// <summary>A bundle whose table another thread is reading.</summary>
public sealed class Opening : Wait
{
    readonly string file;
    readonly long startFrame = Clock.Frame;
    Task<BundleFile>? reading;

    internal Opening(string file)
    {
        this.file = file;
        reading = Task.Run(() => new BundleFile(file));
    }

    /// <summary>Null until the wait is over, and if the file is no bundle.</summary>
    public Bundle? Bundle { get; private set; }

    public override bool Holds
    {
        get
        {
            if (reading == null)
                return false;

            // On a set clock it takes one step, however slow the machine is.
            if (Clock.IsSet ? Clock.Frame == startFrame : !reading.IsCompleted)
                return true;

            (Bundle, reading) = (Packaged.Open(file, reading.GetAwaiter().GetResult), null);
            return false;
        }
    }
}
