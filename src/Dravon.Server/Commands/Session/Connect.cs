namespace Dravon.Server;

/// <summary>The first command of a boot. A server that lives beside its player plans no downtime.</summary>
sealed class Connect : OpenCommand
{
    public override void Run(Request request, DataFiles files, Reply reply) => reply.Answer(new MetaConnectData());
}
