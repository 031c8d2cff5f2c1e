using Tmds.DBus.Protocol;

namespace Dravon.Engine;

/// <summary>The notices of desktops that offer them on the session bus.</summary>
static class DesktopNotice
{
    const string Service = "org.freedesktop.Notifications", ServicePath = "/org/freedesktop/Notifications";
    const int DesktopsOwnTimeout = -1;

    static readonly TimeSpan Patience = TimeSpan.FromSeconds(2);

    /// <summary>Waits for the desktop's answer, which is no loss while the window is minimised.</summary>
    /// <param name="bus">The address of another bus than the session's.</param>
    /// <returns>False if no service has taken it.</returns>
    public static bool Show(string title, string text, string? bus = null)
    {
        try
        {
            if ((bus ?? DBusAddress.Session) is not { } address)
                return false;

            using var connection = new DBusConnection(address);
            return Task.Run(() => Send(connection, title, text)).Wait(Patience);
        }
        catch (Exception e) // no bus, no service, no right: to the player it is all the same
        {
            Log.Info($"The desktop shows no notices: {e.GetBaseException().Message}");
            return false;
        }
    }

    static async Task Send(DBusConnection connection, string title, string text)
    {
        await connection.ConnectAsync();
        await connection.CallMethodAsync(Message(connection, title, text));
    }

    static MessageBuffer Message(DBusConnection connection, string title, string text)
    {
        using var writer = connection.GetMessageWriter();
        writer.WriteMethodCallHeader(Service, ServicePath, Service, "Notify", "susssasa{sv}i");
        writer.WriteString("Dravon");
        writer.WriteUInt32(0); // replaces no other notice
        writer.WriteString(Path.Join(Files.Packaged, "app", "icon.png"));
        writer.WriteString(title);
        writer.WriteString(text.Replace("&", "&amp;").Replace("<", "&lt;").Replace(">", "&gt;")); // read as markup
        writer.WriteArray(Array.Empty<string>());
        writer.WriteDictionary(new Dictionary<string, VariantValue>());
        writer.WriteInt32(DesktopsOwnTimeout);
        return writer.CreateMessage();
    }
}
