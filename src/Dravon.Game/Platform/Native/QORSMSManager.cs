namespace Dravon;

/// <summary>Prepares a text message for the player to send.</summary>
public sealed class QORSMSManager : MonoSingletonAuto<QORSMSManager>
{
    public bool IsSMSAvailable => true;

    public void ShowComposer(string message) => MessageComposer.Show("Dravon", message);
}
