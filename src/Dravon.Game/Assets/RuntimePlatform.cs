namespace Dravon;

/// <summary>The systems that content packages can be built for.</summary>
public enum RuntimePlatform
{
    OSXEditor,
    OSXPlayer,
    OSXDashboardPlayer,
    WindowsEditor,
    WindowsPlayer,
    IPhonePlayer,
    Android,
    LinuxPlayer,
    WSAPlayer,
}
