using System.Text.Json;

namespace Dravon.Server;

/// <summary>The game server without its sockets: a sealed command goes in, a sealed reply comes out.</summary>
/// <remarks>
/// Commands run one at a time, whatever thread brings them. What a command changes is on the disk, together with its
/// reply, before that reply leaves: so a repeated command is answered again and never applied twice.
/// </remarks>
public sealed class GameServer : IDisposable
{
    readonly Lock gate = new();
    readonly ServerSettings settings;
    readonly ServerAccess access;
    readonly Envelope envelope;
    readonly GameData data;
    readonly ProfileStore profiles;
    readonly ProfileCopies copies;
    readonly DataFiles files;
    readonly Calendar calendar;

    /// <exception cref="StorageException">The profiles cannot be opened.</exception>
    public GameServer(ServerSettings settings, ServerAccess access, GameData data)
    {
        this.settings = settings;
        this.access = access;
        this.data = data;
        profiles = new ProfileStore(settings.ProfilesFile, data) { Staff = settings.Staff };
        copies = new ProfileCopies(settings);
        calendar = new Calendar(settings.Clock, profiles.ReadOwn<Calendar.Record>());
        envelope = new Envelope(access);
        Delivery = new ContentDelivery(settings);
        files = new DataFiles(data.Folder, access, Delivery);
    }

    /// <summary>Why the last command failed, if the disk or the stored profile is to blame.</summary>
    public StorageException? Trouble { get; private set; }

    internal ContentDelivery Delivery { get; }

    DateTime Now => calendar.Now;

    /// <summary>Does on another core what the first login would wait for.</summary>
    internal void Prepare() => Task.Run(() =>
    {
        files.ListHashes();
        lock (gate)
            _ = (data.Opponents, data.Population);
    });

    /// <summary>Tells a client who listens here, and what time it is.</summary>
    public string AnswerProbe() => $"{access.Marker}|{ServerTime.Tenths(Now)}";

    /// <summary>Always answers: what is forged, impossible or fails gets an error line and changes nothing.</summary>
    public byte[] Answer(string name, ReadOnlySpan<byte> tag, ReadOnlySpan<byte> cipher)
    {
        lock (gate)
        {
            if (envelope.Open(tag, cipher) is not { } body || Request.Read(name, body, Now) is not { } request)
                return Failure(ServerErrors.Refused);

            try
            {
                Trouble = null;
                return Dispatch(request);
            }
            catch (Exception e)
            {
                // Arguments come from outside and the disk may be full: neither may take the server down.
                Suffer(profiles.File.TroubleIn(e));
                if (e is JsonException or FormatException)
                    Log.Warn($"Server: {name} has arguments that cannot be read: {e.Message}");
                else
                    Log.Error($"Server: {name}", e);
                return Failure(Trouble is { } trouble ? ServerErrors.Storage(trouble.Fault) : ServerErrors.Refused);
            }
        }
    }

    /// <summary>
    /// Reads or changes a stored profile outside any command. Its client hears of it at its next login.
    /// </summary>
    public void Edit(string profileID, Action<PlayerProfile> edit)
    {
        lock (gate)
        {
            var profile = profiles.Find(profileID) ?? throw new ArgumentException($"No profile {profileID}");
            profile.Now = Now;
            edit(profile);
            profiles.Save(profile, profile.FindChanges());
        }
    }

    /// <summary>
    /// The profile whose secret a device has wrong, or for a device without an identity the one that was played last.
    /// </summary>
    /// <exception cref="StorageException">The profiles cannot be read, or this one is not there.</exception>
    public string? FindLockedProfile(string profileID, string secret) => WithProfiles(() =>
        profileID.Length == 0 ? profiles.LastPlayed
        : profiles.FindPlayed(profileID).HasSecret(secret) ? null
        : profileID);

    /// <summary>
    /// Gives a profile a new secret, for a device that has lost the old one. No command leads here: only the process
    /// that owns the profiles' file can ask.
    /// </summary>
    /// <exception cref="StorageException">Nothing has changed.</exception>
    public string Reclaim(string profileID) => WithProfiles(() =>
    {
        var (profile, secret) = (profiles.Find(profileID)!, Session.NewToken());
        profile.SecretHash = Session.Hash(secret);
        profiles.Save(profile, profile.FindChanges());
        return secret;
    });

    /// <summary>Keeps a whole copy of the profiles, unless there is one of today or nobody plays.</summary>
    public void KeepCopy()
    {
        try
        {
            var (today, contents) = (Now, default(byte[]));
            lock (gate) // no longer than a small command would
                contents = copies.AreDue(today) ? profiles.Contents : null;
            if (contents != null)
                copies.Keep(contents, today);
        }
        catch (Exception e) when (e is DatabaseException or IOException or UnauthorizedAccessException)
        {
            Log.Warn($"Server: there is no copy of today: {e.Message}");
        }
    }

    public void Dispose()
    {
        lock (gate)
        {
            profiles.Dispose();
            envelope.Dispose();
        }
    }

    T WithProfiles<T>(Func<T> work)
    {
        lock (gate)
        {
            try
            {
                return work();
            }
            catch (Exception e) when (profiles.File.TroubleIn(e) is { } trouble)
            {
                Suffer(trouble);
                throw trouble;
            }
        }
    }

    void Suffer(StorageException? trouble)
    {
        profiles.ForgetUnsaved();
        Trouble = trouble;
        if (trouble?.Fault is StorageFault.Damaged or StorageFault.Missing)
            profiles.File.AwaitCopy(trouble);
    }

    byte[] Dispatch(Request request)
    {
        var command = CommandTable.Find(request.Name, settings.DebugCommands);
        if (command == null)
            return Failure(ServerErrors.Refused);
        if (command is LoginCommand login)
            return LogIn(login, request);

        var profile = Session.ProfileOf(request.SessionID) is { } owner ? profiles.Find(owner) : null;
        if (profile != null && profile.Session.Is(request.SessionID))
            return RunInSession(command, request, profile);
        if (command is not OpenCommand open)
            return Failure(profile == null ? ServerErrors.Refused : ServerErrors.AlreadyLoggedIn);

        var reply = new Reply();
        open.Run(request, files, reply);
        return envelope.Seal(reply.Write(open.Counts ? request.Nonce + 1 : null));
    }

    byte[] LogIn(LoginCommand command, Request request)
    {
        profiles.File.Resume();
        if (request.IsRetry && profiles.FindReply(request.Key) is { } answered)
            return answered;

        var reply = new Reply();
        if (command.Run(request, profiles, reply) is { } profile)
        {
            profiles.NoteLogin(profile.ID);
            return Commit(request, profile, profile.FindChanges(), reply.Write(nextNonce: null));
        }

        profiles.ForgetUnsaved();
        return envelope.Seal(reply.Write(nextNonce: null));
    }

    byte[] RunInSession(NamedCommand command, Request request, PlayerProfile profile)
    {
        // Quick and refused commands share their nonce with the next one, so only a retry can be their repetition.
        var session = profile.Session;
        if ((request.IsRetry || request.Nonce != session.Nonce) && session.ReplyTo(request.Key) is { } answered)
            return answered;
        if (request.Nonce != session.Nonce)
            return Failure(ServerErrors.Refused);

        var reply = new Reply();
        if (command is OpenCommand open)
        {
            open.Run(request, files, reply);
        }
        else
        {
            profile.Begin(request.Now);
            ((Command)command).Run(request, profile, reply);
            AnalyticsCommand.LogCarriedEvent(request, profile);
        }

        if (reply.HasFailed)
        {
            profiles.ForgetUnsaved();
            return envelope.Seal(reply.Write(nextNonce: null));
        }

        if (reply.IsRefused)
        {
            profiles.ForgetUnsaved();
            profile = profiles.Find(profile.ID)!;
            profile.Begin(request.Now);
            reply.Resend(request.UIDs);
        }

        if (command is Command)
            Seasons.PlaceInLeague(profile);

        var changes = profile.FindChanges();
        var counts = !reply.IsRefused && command is not OpenCommand { Counts: false };
        reply.Report(profile, changes);
        var lines = reply.Write(counts ? request.Nonce + 1 : null);
        if (counts && !request.IsQuick)
            profile.Session.Nonce++;
        else if (changes.IsEmpty)
            return envelope.Seal(lines); // running it again would do no harm, so the disk can rest

        return Commit(request, profile, changes, lines);
    }

    byte[] Commit(Request request, PlayerProfile profile, ProfileChanges changes, byte[] lines)
    {
        var reply = envelope.Seal(lines);
        profile.Session.Remember(request.Key, reply);
        if (calendar.TakeNews() is { } news)
            profiles.SaveOwn(news);
        profiles.Save(profile, changes);
        return reply;
    }

    byte[] Failure(string error)
    {
        var reply = new Reply();
        reply.Fail(error);
        return envelope.Seal(reply.Write(nextNonce: null));
    }
}
