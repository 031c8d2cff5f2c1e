namespace Dravon.Server;

/// <summary>
/// Declines to move a profile to another device. Each installation has a server of its own, so no other device could
/// redeem a code, and a client that believed in a transfer would throw its identity away.
/// </summary>
abstract class TransferCommand : Command
{
    const int InvalidOrExpired = 1;

    public override void Run(Request request, PlayerProfile profile, Reply reply) =>
        reply.Refuse($"Transfer:{InvalidOrExpired}");
}

sealed class GenerateCode : TransferCommand;

sealed class VerifyCode : TransferCommand;

sealed class TransferProfile : TransferCommand;
