using System.Runtime.InteropServices;

namespace Dravon.Engine;

/// <summary>
/// Memory for a driver that draws with the processor. It takes up to 25 MB for a picture of the world, and what it takes
/// for the first time the system has to find and clear, which lasts longer than the drawing.
/// </summary>
static unsafe class DriverMemory
{
    /// <summary>The C library gives larger pieces back to the system at once.</summary>
    const nuint Room = 31 << 20;

    /// <summary>Where it was last found: it is not used up.</summary>
    static nint reserved;

    // By this the library learns to keep pieces of that size.
    static DriverMemory() => NativeMemory.Free(NativeMemory.Alloc(Room));

    /// <summary>Has memory found and cleared beside the game, and leaves it to the library for whoever asks next.</summary>
    public static void Reserve()
    {
        if (GraphicsDevice.Current is not { IsSoftware: true })
            return;

        // The driver is given memory of the main thread's, so that thread has to ask for it.
        var room = (nint)NativeMemory.Alloc(Room);
        if (room == reserved)
        {
            NativeMemory.Free((void*)room);
            return;
        }

        reserved = room;
        Task.Run(() =>
        {
            NativeMemory.Clear((void*)room, Room);
            NativeMemory.Free((void*)room);
        });
    }
}
