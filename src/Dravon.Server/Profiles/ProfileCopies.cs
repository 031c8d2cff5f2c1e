using System.Globalization;

namespace Dravon.Server;

/// <summary>
/// Whole copies of the profiles' file beside it, one for each of the last days that were played. They are what the
/// player can go back to when the file itself is damaged or gone.
/// </summary>
public sealed class ProfileCopies(ServerSettings settings)
{
    const int MostKept = 3;
    const string Mark = ".day-", DateForm = "yyyy-MM-dd";

    /// <summary>A copy must not take the room that the player's next commands need.</summary>
    const long RoomLeft = 50_000_000;

    static readonly CultureInfo Plain = CultureInfo.InvariantCulture;

    readonly string file = settings.ProfilesFile;

    string Folder => settings.DataFolder;

    string[] Copies =>
        Directory.Exists(Folder) ? Directory.GetFiles(Folder, Path.GetFileName(file) + Mark + "*") : [];

    /// <summary>The newest first.</summary>
    IEnumerable<DateTime> Days => Copies
        .Select(path => DateTime.TryParseExact(path.AsSpan(file.Length + Mark.Length), DateForm, Plain, 0, out var day)
            ? day
            : default)
        .Where(day => day != default)
        .OrderDescending();

    public bool AreDue(DateTime today) => !File.Exists(NameOf(today)) && SafeFile.RoomIn(Folder) > RoomLeft;

    public void Keep(byte[] contents, DateTime today)
    {
        SafeFile.Write(NameOf(today), contents, secret: true);
        foreach (var day in Days.Where(day => day != today.Date).Skip(MostKept - 1).ToList())
            File.Delete(NameOf(day));
    }

    /// <summary>The day of the newest copy with which this profile can be played.</summary>
    /// <param name="profileID">Empty for any.</param>
    public DateTime? FindSound(string profileID, GameData data) =>
        Days.Where(day => IsSound(NameOf(day), profileID, data)).Select(day => (DateTime?)day).FirstOrDefault();

    /// <summary>Puts a copy in the place of the file, which no server may have open. Both are kept.</summary>
    /// <exception cref="StorageException">It cannot be done.</exception>
    public void PutBack(DateTime day)
    {
        try
        {
            var contents = File.ReadAllBytes(NameOf(day));
            ProfilesFile.SetAside(file);
            SafeFile.Write(file, contents, secret: true);
        }
        catch (Exception e) when (StorageException.From(e, Folder) is { } trouble)
        {
            throw trouble;
        }
    }

    /// <summary>
    /// For a player who gives up on the file, which no server may have open. It is kept, and so are its copies, whose
    /// places the new island's would take within days.
    /// </summary>
    /// <exception cref="StorageException">It cannot be done.</exception>
    public void BeginAnew()
    {
        ProfilesFile.SetAside(file);
        try
        {
            foreach (var copy in Days.Select(NameOf).ToList())
                SafeFile.SetAside(copy);
        }
        catch (Exception e) when (StorageException.From(e, Folder) is { } trouble)
        {
            throw trouble;
        }
    }

    static bool IsSound(string copy, string profileID, GameData data)
    {
        // Opening one changes it.
        var trial = copy + ".trial";
        try
        {
            File.Copy(copy, trial, overwrite: true);
            using var store = new ProfileStore(trial, data);
            return (profileID.Length > 0 ? profileID : store.LastPlayed) is { } id && store.Find(id) != null;
        }
        catch (Exception e) when (e is DatabaseException or IOException or UnauthorizedAccessException)
        {
            Log.Warn($"Server: {copy} is of no use: {e.Message}");
            return false;
        }
        finally
        {
            SafeFile.Insist(() => File.Delete(trial));
        }
    }

    string NameOf(DateTime day) => file + Mark + day.ToString(DateForm, Plain);
}
