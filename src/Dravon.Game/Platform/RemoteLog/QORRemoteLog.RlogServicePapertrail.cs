using System.Net.Sockets;
using System.Text;

namespace Dravon;

public sealed partial class QORRemoteLog
{
    /// <summary>Sends each line as one datagram in the form of a system log, coloured for a terminal.</summary>
    sealed class RlogServicePapertrail(string sysLogServerIp, int port, string appName)
    {
        readonly UdpClient udpClient = new();
        int msgNum;

        public void SvcLog(string msgData, LogKind msgType, string msgGroup, string sender)
        {
            if (!udpClient.Client.Connected)
                udpClient.Connect(sysLogServerIp, port);

            var (priority, colour, name) = msgType switch
            {
                LogKind.Info => (134, 37, "Log"),
                LogKind.Warning => (132, 33, "Warning"),
                LogKind.Error => (131, 31, "Error"),
                LogKind.Exception => (129, 34, "Exception"),
            };
            var head = $"<{priority}>1 {Clock.UtcNow:yyyy-MM-ddTHH:mm:ssZ} {sender} {appName} - - - ";
            udpClient.Send(Encoding.UTF8.GetBytes($"{head}\e[{colour};1m|{name}|{msgGroup}|{++msgNum,4} {msgData}"));
        }

        public void Close() => udpClient.Close();
    }
}
