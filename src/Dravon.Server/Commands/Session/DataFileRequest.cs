namespace Dravon.Server;

/// <summary>Sends one data file.</summary>
sealed class DataFileRequest : OpenCommand
{
    public override bool Counts => false;

    public override void Run(Request request, DataFiles files, Reply reply)
    {
        if (request.Strs is [var name] && files.Find(name) is { } packed)
        {
            reply.Answer([name, Base85V2.Encode(packed)]);
            return;
        }

        Log.Error($"Server: there is no data file {Json.Write(request.Strs.FirstOrDefault())}"); // escaped
        reply.Fail();
    }
}
