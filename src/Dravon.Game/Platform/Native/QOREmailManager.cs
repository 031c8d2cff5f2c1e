namespace Dravon;

/// <summary>Prepares a mail for the player to send.</summary>
public sealed class QOREmailManager : MonoSingletonAuto<QOREmailManager>
{
    public bool IsEmailAvailable => true;

    public void ShowComposer(string subject, string body) => ShowComposer("", subject, body);

    public void ShowComposer(string toaddress, string subject, string body) =>
        MessageComposer.Show(subject, toaddress.Length == 0 ? body : $"{toaddress}\n\n{body}");
}
