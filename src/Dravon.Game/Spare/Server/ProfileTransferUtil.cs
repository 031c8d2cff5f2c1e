/*
 * Runs the steps by which a code moves a profile between devices. EstablishSocialAccountStatus
 * comes first and stores the account; then a Validate call for the role sets roleEstablished, and
 * without both no request reaches the server. RequestGenerateCode serves the giving device,
 * RequestPreview and RequestTransfer the other. All three go through Request, which sends, waits,
 * has the reply turned into a Result, stores it in lastResult and calls the handler. A transfer
 * that the server accepts ends the session and deletes the UID file.
 */
namespace Dravon;

/// <summary>
/// Moves a profile to another device: the one that gives it away fetches a code, the other redeems it. It shows
/// nothing, and a caller runs one request at a time.
/// </summary>
public sealed partial class ProfileTransferUtil : MonoSingletonAuto<ProfileTransferUtil>
{
    /// <summary>
    /// ServerError means that the exchange itself failed, CodeRejected that no usable code came
    /// back or that the refusal had no closer reason.
    /// </summary>
    public enum Result
    {
        Success,
        ServerError,
        NoSocialAccount,
        SocialAccountMismatch,
        ProfileNotReady,
        ProfileInCartel,
        ProfileHasIAP,
        InvalidCodeOrExpired,
        SourceProfileAlreadyLinked,
        TargetProfileAlreadyLinked,
        SameSocialPlatform,
        CannotPrepareUidFile,
        SessionNotEstablished,
        DeviceNotSupported,
        CodeRejected,
    }

    /// <summary>
    /// Picks the prefix that FixUpTransferCode puts before a typed code.
    /// </summary>
    public enum CodeSource { ServerGenerated, Facebook }

    Result lastResult = Result.SessionNotEstablished;
    /// <summary>
    /// The account of the current session; if either is empty, there is no session.
    /// </summary>
    string cachedSocialAccountID = "", cachedSocialProvider = "";
    /// <summary>
    /// One flag for both roles: it tells that the last check passed, not which role was checked.
    /// </summary>
    bool roleEstablished;

    /// <summary>As the server sent it, with its prefix.</summary>
    string generatedCode = "";

    ServerTime? codeExpireTime;

    static ProfileManager Profile => ProfileManager.Instance;

    static ServerDataManager Transport => ServerDataManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public static bool IsSupportedForDevice() => Tunables.ProfTransferEnabled;

    public static string GetExpectedSocialPlatfomCode() => Profile.GetLoginHandlerAuthProvider();

    public static int GetNumExpectedDigits() => MetaTransferCode.Digits;

    /// <summary>A typed code as the server knows it.</summary>
    public static string FixUpTransferCode(string transferCode, CodeSource source) => AddPrefixToCode(
        transferCode,
        source switch { CodeSource.ServerGenerated => MetaTransferCode.Prefix, CodeSource.Facebook => "FB:", _ => "" })
        .ToUpperInvariant();

    /// <summary>
    /// An empty code stays empty, so the requests can still see that nothing was typed.
    /// </summary>
    public static string AddPrefixToCode(string code, string prefix) => code.Length == 0 ? code : prefix + code;

    /// <summary>
    /// Cuts at the first colon only: "FB:12:3" gives "12:3". Text without a colon, or with nothing
    /// after it, comes back whole.
    /// </summary>
    public static string StripPrefixFromCode(string code) =>
        code.Split(':', 2) is [_, { Length: > 0 } rest] ? rest : code;

    public static bool HasLocalBackup() => Transport.HasBackupUIDFile();

    public static void MakeLocalBackup() => Transport.BackupUIDFile();

    public Result GetLastResultCode() => lastResult;

    /// <summary>The first step on both devices.</summary>
    public Result EstablishSocialAccountStatus()
    {
        // Clearing first means that a failure below leaves no old session, and that the role must
        // be validated again even after success.
        InvalidateSession();
        if (!IsSupportedForDevice())
            return SetLastResultCode(Result.DeviceNotSupported);
        if (QORVessaSocialHelper.Instance.Alive is not { IsUserAuthenticated: true } services)
            return SetLastResultCode(Result.NoSocialAccount);
        if (!Profile.IsProfileSecuredAgainstCurrentSocialAccount())
            return SetLastResultCode(Result.SocialAccountMismatch);

        (cachedSocialAccountID, cachedSocialProvider) = (services.GetUserID(), GetExpectedSocialPlatfomCode());
        return SetLastResultCode(Result.Success);
    }

    public bool IsSocialAccountEstablished() => cachedSocialAccountID.Length > 0 && cachedSocialProvider.Length > 0;

    public Result ValidateSourceRoleParticipation() =>
        EstablishRole(Tunables.ProfTransferSourceRoleMinLevel, Tunables.ProfTransferSourceRoleMaxLevel, Result.Success);

    /// <summary>The target's profile is given up, so it must have nothing to lose.</summary>
    public Result ValidateTargetRoleParticipation() => EstablishRole(
        Tunables.ProfTransferTargetRoleMinLevel,
        Tunables.ProfTransferTargetRoleMaxLevel,
        Profile.Rules.InCartel ? Result.ProfileInCartel
        : Profile.HasCard(StoreRule.Receipts) ? Result.ProfileHasIAP
        : Result.Success);

    public bool IsSessionValid() => roleEstablished && IsSocialAccountEstablished();

    /// <summary>
    /// The generated code is kept; InvalidateGeneratedCode drops that.
    /// </summary>
    public void InvalidateSession() => (cachedSocialAccountID, cachedSocialProvider, roleEstablished) = ("", "", false);

    /// <summary>As the player is to see it.</summary>
    public string GetGeneratedCode() => StripPrefixFromCode(generatedCode);

    /// <summary>
    /// A code without an expiry time counts as invalid.
    /// </summary>
    public bool IsGeneratedCodeValid() => generatedCode.Length > 0 && codeExpireTime?.IsInTheFuture() == true;

    /// <returns>Seconds.</returns>
    public double GetTimeRemaining() => IsGeneratedCodeValid() ? codeExpireTime!.SpanToServer().TotalSeconds : 0;

    public void InvalidateGeneratedCode() => (generatedCode, codeExpireTime) = ("", null);

    /// <summary>A code that is still valid stays.</summary>
    public void RequestGenerateCode(Action<Result>? resultHandler) => Run(Request(
        resultHandler, IsGeneratedCodeValid() ? Result.Success : null, Profile.RequestGenerateCode, OnCodeGenerated));

    /// <summary>After success <see cref="GetPreviewItems"/> describes the profile behind the code.</summary>
    public void RequestPreview(string transferCode, Action<Result>? resultHandler, CodeSource source)
    {
        var code = FixUpTransferCode(transferCode, source);
        // An empty code and this device's own valid code are settled without the server. The own
        // code is compared with its prefix on, which is why the typed one is fixed up first.
        Run(Request(
            resultHandler,
            code.Length == 0 ? Result.InvalidCodeOrExpired
            : IsGeneratedCodeValid() && code == generatedCode ? Result.SameSocialPlatform
            : null,
            done => Profile.RequestVerifyCode(code, cachedSocialAccountID, cachedSocialProvider, done),
            OnCodeVerified));
    }

    /// <summary>After success the device has no identity, and its next login gets the account's new profile.</summary>
    public void RequestTransfer(string transferCode, Action<Result>? resultHandler, CodeSource source)
    {
        var code = FixUpTransferCode(transferCode, source);
        Run(Request(
            resultHandler,
            code.Length == 0 ? Result.InvalidCodeOrExpired : null,
            done => Profile.RequestTransferProfile(code, cachedSocialAccountID, cachedSocialProvider, done),
            OnTransferred));
    }

    public Result RestoreLocalBackup() =>
        SetLastResultCode(Transport.RestoreUIDFile() ? Result.Success : Result.CannotPrepareUidFile);

    public Result PrepareNewUidFile()
    {
        // The backup must come before the deletion, while the file is still there. The result
        // tells of the deletion alone.
        if (Tunables.ProfTransferMakeBackup)
            MakeLocalBackup();
        return SetLastResultCode(Transport.DeleteUIDFile() ? Result.Success : Result.CannotPrepareUidFile);
    }

    /// <returns>-1 if the error text has no number as its second piece.</returns>
    static int GetErrorCodeFromServerErrorString() =>
        Transport.GetErrorString().Split(':') is [_, var number, ..] && int.TryParse(number, out var code) ? code : -1;

    /// <returns>0 for a reply that is no refusal.</returns>
    static int RefusalCode() =>
        Transport.GetErrorType() == ServerErrorType.GracefulFail ? GetErrorCodeFromServerErrorString() : 0;

    /// <summary>
    /// Hands the result back, so that a caller can store and return it in one statement.
    /// </summary>
    Result SetLastResultCode(Result result)
    {
        Log.Info($"[TRANSFER CONTROLLER] Last Result = {result}");
        return lastResult = result;
    }

    /// <param name="minLevel">Like the maximum, no bound unless it is above 0.</param>
    Result EstablishRole(int minLevel, int maxLevel, Result withinLevels)
    {
        var level = Profile.GetHeroXPLevel();
        // A missing session outranks the level, and the level outranks withinLevels. Both bounds
        // are inclusive: with 5 and 0, level 4 is not ready while 5 and 50 pass.
        var result = !IsSocialAccountEstablished() ? Result.SessionNotEstablished
            : level < minLevel || (maxLevel > 0 && level > maxLevel) ? Result.ProfileNotReady
            : withinLevels;
        // A failed check also takes away a role that was established before.
        roleEstablished = result == Result.Success;
        return SetLastResultCode(result);
    }

    /// <param name="foregone">The result, if the server need not be asked for it.</param>
    /// <param name="readReply">Runs while the transport still knows why a command was refused.</param>
    Steps Request(
        Action<Result>? resultHandler, Result? foregone, Action<ServerResponseDel> send, Func<Result> readReply)
    {
        // Runs when the routine is first stepped, whereas the caller worked out foregone
        // beforehand. A missing session wins even over a foregone success.
        var result = IsSessionValid() ? foregone : Result.SessionNotEstablished;
        // The callback fills the captured result, which ends the wait below. After an error the
        // reply is not read.
        if (result == null)
            send(error => result = error ? Result.ServerError : readReply());

        // With a foregone result there is nothing to wait for, yet the handler is still called by
        // the same path.
        yield return Wait.While(() => result == null);
        // Stored before the handler runs, so GetLastResultCode already agrees with what the
        // handler is given.
        SetLastResultCode(result!.Value);
        resultHandler?.Invoke(lastResult);
    }

    Result OnCodeGenerated()
    {
        // The old code goes first, so a refusal or a missing reply leaves none and ends as
        // CodeRejected. So does a reply whose time is already over.
        InvalidateGeneratedCode();
        if (Transport.GetErrorType() != ServerErrorType.GracefulFail && Profile.TransferCode is { } reply)
            (generatedCode, codeExpireTime) = (reply.Code ?? "", reply.ValidTill);
        return IsGeneratedCodeValid() ? Result.Success : Result.CodeRejected;
    }

    Result OnCodeVerified()
    {
        // The number is the second piece of the error text: a refusal with "fail:2" gives
        // SameSocialPlatform. Text without a number gives -1 and so CodeRejected.
        var result = RefusalCode() switch
        {
            0 => Result.Success,
            1 => Result.InvalidCodeOrExpired,
            2 => Result.SameSocialPlatform,
            3 => Result.SourceProfileAlreadyLinked,
            4 => Result.TargetProfileAlreadyLinked,
            _ => Result.CodeRejected,
        };
        // After a refusal the list keeps the items of an earlier preview, so it should be read
        // only after success.
        if (result == Result.Success)
            BuildPreviewItems(Profile.ProfilePeek);
        return result;
    }

    Result OnTransferred()
    {
        if (RefusalCode() is not 0 and var code)
        {
            // These numbers are not those of OnCodeVerified: 2 is an already linked source here,
            // but the same platform there.
            return code switch
            {
                1 => Result.InvalidCodeOrExpired,
                2 => Result.SourceProfileAlreadyLinked,
                _ => Result.CodeRejected,
            };
        }

        // The server has accepted the transfer by now, so the session ends even if the file cannot
        // be deleted, which is then reported as CannotPrepareUidFile.
        InvalidateSession();
        return PrepareNewUidFile();
    }
}
