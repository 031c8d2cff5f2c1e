namespace Dravon.Game.Tests;

public sealed class TranslationTests
{
    [Fact]
    public void A_token_is_fetched_when_there_is_none_and_again_when_it_has_run_out()
    {
        var (tokens, reply) = (0, (string?)"""<string xmlns="x">Ahoi & mehr</string>""");
        using var service = new WebEndpoint(request => request.Authorization != null ? reply
            : ++tokens == 1 ? null
            : $$"""{"access_token":"t{{tokens}}","expires_in":"600"}""");
        using var loop = GameLoop.Headless();
        var client = new LangTrans(
            new($"{service.Url}/v2/OAuth2-13", "me", "a+b=", "scope"), $"{service.Url}/v2/Http.svc/Translate");

        Assert.Equal(["", "Ahoi & mehr", "Ahoi & mehr"], [Translate(), Translate(), Translate()]);
        Assert.Equal(2, tokens);
        Assert.Equal(
            "grant_type=client_credentials&client_id=me&client_secret=a%2Bb%3D&scope=scope",
            service.Requests.First().Body);
        Assert.Equal("GET /v2/Http.svc/Translate?text=Ahoy%20%26%20more&from=en&to=de", service.Requests.Last().Line);

        new Driver(loop).Skip(TimeSpan.FromMinutes(10));
        reply = "no element";
        Assert.Equal(("no element", "Bearer t3"), (Translate(), service.Requests.Last().Authorization));
        reply = null;
        Assert.Equal("", Translate());

        string Translate()
        {
            string? result = null;
            var caller = new SceneObject("Caller").Add<Caller>();
            caller.Run(client.Translate("Ahoy & more", "en", "de", text => result = text));
            Assert.True(loop.StepUntil(() => result != null));
            return result!;
        }
    }

    sealed class Caller : Script;
}
