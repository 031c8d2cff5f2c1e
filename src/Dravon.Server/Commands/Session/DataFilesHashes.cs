namespace Dravon.Server;

/// <summary>
/// Lists the data files with their hashes, so that the client can tell which of its copies are current.
/// </summary>
sealed class DataFilesHashes : OpenCommand
{
    public override void Run(Request request, DataFiles files, Reply reply) =>
        reply.Answer(files.ListHashes());
}
