namespace Dravon;

/// <summary>Has an outside service translate short texts. This release names no such service.</summary>
/// <param name="translateUri">The service's address for translations, without a query.</param>
public sealed class LangTrans(AdmAuthentication authentication, string translateUri)
{
    /// <summary>So that a token does not run out on its way.</summary>
    const int MarginSeconds = 10;

    /// <summary>Null while no token is held.</summary>
    string? headerValue;

    DateTime validUntil;

    /// <param name="done">Gets an empty text after a failure.</param>
    public Steps Translate(string msg, string srcLanguage, string dstLanguage, Action<string> done)
    {
        if (headerValue == null || Clock.UtcNow >= validUntil)
            yield return Wait.For(RefreshToken());
        if (headerValue == null)
        {
            done("");
            yield break;
        }

        using var call = TranslateMethod(msg, srcLanguage, dstLanguage, headerValue);
        yield return call;
        done(call.Error == null ? TextIn(call.Text) : "");
    }

    public Steps RefreshToken()
    {
        headerValue = null;
        return authentication.GetAccessToken(token =>
        {
            headerValue = token == null ? null : $"Bearer {token.AccessToken}";
            validUntil = int.TryParse(token?.ExpiresIn, out var seconds)
                ? Clock.UtcNow.AddSeconds(seconds - MarginSeconds)
                : DateTime.MaxValue;
        });
    }

    /// <summary>The reply is one XML element. One of another shape is handed on whole.</summary>
    static string TextIn(string reply) =>
        reply.Split("\">", 2) is [_, var rest] && rest.Split("</", 2) is [var text, _] ? text : reply;

    WebCall TranslateMethod(string text, string from, string to, string authToken) =>
        WebCall.Get($"{translateUri}?text={AdmAuthentication.UrlEncode(text)}&from={from}&to={to}", authToken);
}
