/*
 * Answers Android-style questions about screen, firmware and build from the running machine's
 * window, firmware facts and .NET runtime. Nothing is stored here: each property asks its source
 * again on every read.
 */
using System.Runtime.InteropServices;

namespace Dravon;

/// <summary>The machine's display and make, in the words in which the server and analytics ask for them.</summary>
public static class AndroidSystemInfo
{
    const float BaseDpi = 160;

    /// <summary>
    /// A ratio to the 160 dpi baseline: a window at 240 dpi gives 1.5.
    /// </summary>
    public static float Density => Window.Dpi / BaseDpi;

    public static float ScaledDensity => Density;

    /// <summary>
    /// The cast drops the fraction, so 143.9 becomes 143.
    /// </summary>
    public static int DensityDPI => (int)Window.Dpi;

    public static float XDPI => Window.Dpi;

    public static float YDPI => Window.Dpi;

    public static int WidthPixels => Window.Width;

    public static int HeightPixels => Window.Height;

    /// <summary>The name by which the tunables may rate one kind of machine.</summary>
    public static string Device => Machine.Model;

    public static string Model => Machine.Model;

    public static string Manufacturer => Machine.FirmwareFact("sys_vendor");

    public static string Brand => Machine.FirmwareFact("product_family");

    public static string Board => Machine.FirmwareFact("board_name");

    public static string BootLoader => Machine.FirmwareFact("bios_version");

    /// <summary>
    /// Composed of four other properties, so changing any of them changes this text too.
    /// </summary>
    public static string FingerPrint => $"{Manufacturer}/{Product}/{Device}:{Display}";

    public static string Hardware => Machine.Graphics;

    public static string Display => Machine.System;

    /// <summary>
    /// The running process's architecture; it differs from CPU_ABI2 when the system emulates
    /// another processor.
    /// </summary>
    public static string CPU_ABI => RuntimeInformation.ProcessArchitecture.ToString();

    public static string CPU_ABI2 => RuntimeInformation.OSArchitecture.ToString();

    public static string Product => RuntimeInformation.RuntimeIdentifier;

    public static string Type => Machine.Developer ? "eng" : "user";
}
