namespace Dravon;

/// <summary>Stands between the player and the loss of their island when its files are in trouble.</summary>
/// <remarks>Its texts ship with the program, because such trouble comes before the server has sent any.</remarks>
public static class SafeKeeping
{
    /// <summary>Trouble with the client's own files, or those of a server in another process.</summary>
    static StorageException? ownTrouble;

    static SafeKeeping() => GameLoop.OnReset(() => ownTrouble = null);

    /// <summary>Null where the game has no server of its own to start.</summary>
    public static IHomeServer? HomeServer { get; set; }

    /// <summary>What the player must hear of instead of a lost connection or a refused command.</summary>
    public static StorageException? Trouble => ownTrouble ?? HomeServer?.Trouble;

    static ServerDataManager Transport => ServerDataManager.Instance;

    public static void Note(StorageException trouble)
    {
        Log.Error(trouble.Message);
        ownTrouble = trouble;
    }

    /// <param name="error">What a command's reply said. A server in our own process is asked instead.</param>
    public static void NoteElsewhere(string error)
    {
        if (HomeServer is { IsRunning: false, Trouble: null } && Enum.TryParse(error, out StorageFault fault))
            Note(new(fault, Files.Data, new IOException("The separate server has trouble with its files.")));
    }

    /// <summary>Before each further attempt to reach the server.</summary>
    public static void Revive()
    {
        ownTrouble = null;
        HomeServer?.Revive();
    }

    /// <summary>Names the cause and the place. Whatever the player chooses, no file is deleted.</summary>
    /// <param name="tryAgain">Runs unless the player quits.</param>
    public static void Explain(StorageException trouble, Action tryAgain)
    {
        var (quit, anew, retry, goBack) = (Text("BTN_Quit"), Text("BTN_Anew"), Text("BTN_Retry"), Text("BTN_Copy"));
        var islandIsLost = trouble.Fault is StorageFault.Damaged or StorageFault.Missing;
        var canHelp = islandIsLost && HomeServer?.Trouble != null; // the files of another process are not ours to move
        var copy = canHelp ? FindCopy() : null;
        Ask(
            $"{trouble.Fault}",
            islandIsLost && !canHelp ? "Elsewhere" : $"{trouble.Fault}",
            copy is { } day ? $"{Text("BODY_Copy", ("<DATE>", InWords(day)))}\n\n{trouble.Place}" : trouble.Place,
            copy != null ? [quit, anew, goBack, retry] : canHelp ? [quit, anew, retry] : [quit, retry],
            answer =>
            {
                if (answer == quit)
                {
                    Window.Quit();
                    return;
                }

                if (answer == anew)
                    BeginAnew();
                else if (answer == goBack)
                    HomeServer!.GoBackTo(copy!.Value);
                tryAgain();
            });
    }

    /// <summary>
    /// Before the login, which would make a new player of a device without an identity. It ends with
    /// <see cref="Trouble"/> if the login must not begin.
    /// </summary>
    public static Steps SecureIdentity()
    {
        if (HomeServer is not { } server || Trouble != null || !Attempt(Transport.RequireReadableIdentity))
            yield break;

        // Only the server in our own process can be asked to trust us without the secret.
        Transport.LoadUID(out var profileID, out var secret);
        string? locked = null;
        Attempt(() => locked = server.FindLockedProfile(profileID.ID ?? "", secret.ID ?? ""));
        if (locked == null && (server.IsRunning || profileID.Valid || !Transport.HadIdentity))
            yield break;

        string? chosen = null;
        var (anew, keep) = (Text("BTN_Anew"), Text(locked != null ? "BTN_Reclaim" : "BTN_Quit"));
        var (title, body) = locked != null ? ("KeyLost", "KeyLost") : ("KeyLostElsewhere", "Elsewhere");
        Ask(title, body, Files.Data, [anew, keep], answer => chosen = answer);
        yield return Wait.While(() => chosen == null);

        if (chosen == anew)
        {
            Attempt(Transport.SetIdentityAside);
        }
        else if (locked != null)
        {
            Attempt(() => Transport.SaveUID(locked, server.Reclaim(locked)));
        }
        else
        {
            Window.Quit();
            yield return Wait.While(() => true);
        }
    }

    static DateTime? FindCopy()
    {
        Transport.LoadUID(out var profileID, out _);
        return HomeServer?.FindCopy(profileID.ID ?? "");
    }

    /// <summary>As the language writes a date, without the day of the week.</summary>
    static string InWords(DateTime day)
    {
        var culture = LanguageManager.GameCulture;
        return day.ToString(culture.DateTimeFormat.LongDatePattern.Replace("dddd", "").Trim(' ', ','), culture);
    }

    /// <summary>The identity goes with the file, or the next login would ask for the old island again.</summary>
    static void BeginAnew()
    {
        HomeServer?.StartAnew();
        if (HomeServer is { Trouble: null })
            Attempt(Transport.SetIdentityAside);
    }

    static bool Attempt(Action fileWork)
    {
        try
        {
            fileWork();
            return true;
        }
        catch (Exception e) when (StorageException.From(e, Files.Data) is { } trouble)
        {
            Note(trouble);
            return false;
        }
    }

    /// <param name="buttons">The back key means the last.</param>
    static void Ask(string title, string body, string place, string[] buttons, Action<string> answered)
    {
        ServerErrorHandler.OnDialogOpen();
        Window.Ask(Text($"TITLE_{title}"), $"{Text($"BODY_{body}")}\n\n{place}", buttons, caption =>
        {
            ServerErrorHandler.OnDialogClose();
            answered(caption ?? buttons[^1]);
        });
    }

    static string Text(string name, params ReadOnlySpan<(string Token, object? Value)> gaps)
    {
        ServerErrorHandler.Initialise();
        return TextManager.Msg($"STORAGE_{name}", gaps);
    }
}
