namespace Dravon.Server;

/// <summary>How a platform account and a profile stand to each other.</summary>
static class Account
{
    /// <summary>The numbers are those that the client knows as its profile permutations.</summary>
    public enum Link
    {
        NoAccount = 1,
        NoAccountButSecured = 2,
        Free = 3,
        ProfileTaken = 4,
        AccountTaken = 5,
        Linked = 6,
        BothTaken = 7,
    }

    /// <returns>Null for a player who is not signed in.</returns>
    public static string? Of(string id, string provider) => id.Length == 0 ? null : $"{provider}:{id}";

    public static Link LinkOf(string? account, PlayerProfile profile, ProfileStore profiles)
    {
        var secured = profile.Account != null;
        if (account == null)
            return secured ? Link.NoAccountButSecured : Link.NoAccount;
        if (account == profile.Account)
            return Link.Linked;
        if (profiles.OwnerOf(account) == null)
            return secured ? Link.ProfileTaken : Link.Free;
        return secured ? Link.BothTaken : Link.AccountTaken;
    }
}
