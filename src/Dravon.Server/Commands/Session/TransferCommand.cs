using System.Security.Cryptography;

namespace Dravon.Server;

/// <summary>
/// Hands a profile to another platform account, for a code. The tunables keep it switched off: as long as every
/// installation has a server of its own, no other device could redeem one.
/// </summary>
abstract class TransferCommand : Command
{
    /// <summary>The numbers are those that the client knows.</summary>
    protected enum Refusal { InvalidOrExpired = 1, OwnProfile = 2, AccountOfAnother = 4 }

    public sealed override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var refusal =
            profile.Data.Tunables.ProfTransferEnabled ? Serve(request, profile, reply) : Refusal.InvalidOrExpired;
        if (refusal != null)
            reply.Refuse($"Transfer:{(int)refusal}");
    }

    protected static string Digest(string code) => Convert.ToHexString(Session.Hash(code));

    protected abstract Refusal? Serve(Request request, PlayerProfile profile, Reply reply);
}

/// <summary>Lets whoever learns the code take the profile, for a while. An earlier code ends.</summary>
sealed class GenerateCode : TransferCommand
{
    static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(15);

    protected override Refusal? Serve(Request request, PlayerProfile profile, Reply reply)
    {
        var code = MetaTransferCode.Prefix + RandomNumberGenerator.GetString("0123456789", MetaTransferCode.Digits);
        var offer = profile.State<TransferOffer>();
        (offer.CodeDigest, offer.ValidTill) = (Digest(code), new ServerTime(request.Now + Lifetime));
        reply.Answer(new MetaTransferCode { Code = code, ValidTill = offer.ValidTill });
        return null;
    }
}

/// <summary>A command of the device that has been given a code.</summary>
abstract class RedeemingCommand : TransferCommand
{
    protected sealed override Refusal? Serve(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Strs is not [var code, var id, var provider]
            || profile.Store.FindByState<TransferOffer>(Digest(code)) is not { } source
            || source.State<TransferOffer>().ValidTill?.Time is not { } end || end <= request.Now)
            return Refusal.InvalidOrExpired;
        if (source.ID == profile.ID)
            return Refusal.OwnProfile;
        if (profile.Account == null || profile.Account != Account.Of(id, provider))
            return Refusal.AccountOfAnother;

        Redeem(source, profile, reply);
        return null;
    }

    protected abstract void Redeem(PlayerProfile source, PlayerProfile target, Reply reply);
}

/// <summary>Shows the profile behind a code.</summary>
sealed class VerifyCode : RedeemingCommand
{
    // The client reads these cards as they come, so they are not packed.
    protected override void Redeem(PlayerProfile source, PlayerProfile target, Reply reply) =>
        reply.Answer(new MetaProfilePeek { Name = source.Record.Name, Cards = [.. source.Cards] });
}

/// <summary>
/// Links the sender's account to the profile behind a code. The sender's own profile is kept, unlinked.
/// </summary>
sealed class TransferProfile : RedeemingCommand
{
    protected override void Redeem(PlayerProfile source, PlayerProfile target, Reply reply)
    {
        (source.Account, target.Account) = (target.Account, null);
        var offer = source.State<TransferOffer>();
        (offer.CodeDigest, offer.ValidTill) = ("", null);
        target.Store.SaveWithNext(source);
        reply.Answer(new MetaTransferCode());
    }
}

/// <summary>Only the digest is kept: who reads the file learns no code.</summary>
sealed class TransferOffer
{
    public string CodeDigest = "";
    public ServerTime? ValidTill;
}
