using System.Text;
using System.Text.Json;

namespace Dravon;

/// <summary>Fetches access tokens from a service that hands them out for a client's id and secret.</summary>
public sealed class AdmAuthentication(string datamarketAccessUri, string clientId, string clientSecret, string scope)
{
    readonly string request = $"grant_type=client_credentials&client_id={UrlEncode(clientId)}" +
        $"&client_secret={UrlEncode(clientSecret)}&scope={scope}";

    public static string UrlEncode(string value) => Uri.EscapeDataString(value);

    /// <param name="done">Gets null after a failure.</param>
    public Steps GetAccessToken(Action<AdmAccessToken?> done)
    {
        using var call = WebCall.Send(
            HttpMethod.Post, datamarketAccessUri, Encoding.ASCII.GetBytes(request),
            "application/x-www-form-urlencoded");
        yield return call;
        done(call.Error == null ? Parse(call.Text) : null);
    }

    static AdmAccessToken? Parse(string json)
    {
        try
        {
            var reply = Json.Read<Dictionary<string, JsonElement>>(json);
            string Member(string name) => reply.TryGetValue(name, out var value) ? value.ToString() : "";
            return Member("access_token") is { Length: > 0 } token
                ? new(token, Member("token_type"), Member("expires_in"), Member("scope"))
                : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <param name="ExpiresIn">Seconds.</param>
    public sealed record AdmAccessToken(string AccessToken, string TokenType, string ExpiresIn, string Scope)
    {
        public override string ToString() => nameof(AdmAccessToken); // a token has no place in a log
    }
}
