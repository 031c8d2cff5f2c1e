namespace Dravon.Engine;

/// <summary>
/// Something that lives on the device. It is freed when disposed, or when its owner has been collected.
/// </summary>
/// <param name="free">Runs later, on the main thread. It must not refer to the owner.</param>
sealed class DeviceObject(GraphicsDevice device, uint handle, Action free) : IDisposable
{
    ~DeviceObject() => device.FreeLater(free);

    public GraphicsDevice Device => device;

    public uint Handle => handle;

    public void Dispose()
    {
        device.FreeLater(free);
        GC.SuppressFinalize(this);
    }
}
