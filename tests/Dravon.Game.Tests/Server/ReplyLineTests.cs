/*
 * Feeds handmade server replies to the client and checks what each line does to the profile, the
 * errors and the dialogs. Line wraps a record under its kind number, and Receive joins the lines
 * into one array, seals it with the current access, hands it to the transport and has it handled
 * at once. The chat test needs no reply and works on the cache of the profile directly.
 */
using System.Text;
using static Dravon.ServerDataManager;

namespace Dravon.Game.Tests;

public sealed class ReplyLineTests : IDisposable
{
    readonly ConnectedGame game = new();

    ProfileManager Profile => game.Profile;

    public void Dispose() => game.Dispose();

    [Fact]
    public void Card_lines_replace_in_place_and_fill_the_lists_of_changes()
    {
        var gems = Profile.GetCards().Single(card => card.FID == "commodityGem");
        // The card to be deleted is the last one in the list, so its removal does not shift the
        // place of the gems.
        var (place, version, first) =
            (Profile.GetCards().IndexOf(gems), ProfileManager.CardsVersion, Profile.GetCards()[^1]);
        // Changes a copy of the gem card, so that the profile keeps the old value until the reply
        // arrives.
        MetaCard[] arriving =
            [new(gems) { Value = gems.Value - 30 }, new() { FID = "commodityGemT", IID = "x1", Value = 5 }];
        // Must come before the reply: DeltaCards measures against this snapshot.
        Profile.SnapshotCards();

        Receive(
            Line(13, WireJson.Write(arriving.Select(PackedCard.Pack).ToArray())),
            Line(8, $$"""{"IID":"{{first.IID}}"}"""),
            Line(8, """{"IID":"nobody"}"""),
            """{"CID":30}""");

        Assert.Equal(version + 3, ProfileManager.CardsVersion);
        Assert.Equal(gems.Value - 30, Profile.GetCards()[place].Value);
        Assert.Equal("x1", Assert.Single(Profile.NewCards).IID.ID);
        // The line for "nobody" names a card that the player does not have and leaves no trace in
        // the list.
        Assert.Equal(first.IID, Assert.Single(Profile.DeletedCards).IID);
        // Only the gems, 30 fewer, count as a delta. The new card with its 5 appears among
        // NewCards instead.
        Assert.Equal(-30, Assert.Single(Profile.DeltaCards()).Value);
    }

    [Fact]
    public void Records_are_replaced_and_posts_are_filed_until_they_are_dismissed()
    {
        // The post m1 comes twice in one list, and the later record takes the place of the earlier
        // one. The "null" record clears the battle log.
        Receive(
            Line(9, """[{"InternalID":"m1","Flags":1},{"InternalID":"m2","Flags":7},{"InternalID":"m1","Flags":17}]"""),
            Line(23, "null"),
            Line(24, """{"Hash":"tut1","Won":1}"""),
            Line(24, """{"Hash":"unknown","Won":1}"""),
            Line(25, "CASMSD"),
            """{"CID":11,"CartelData":{"Icon":4}}""");

        Assert.True(Assert.Single(Profile.GetMessages(1)).AutoAction);
        Assert.Equal((null, 4), (Profile.BattleLog, Profile.GetCartelIcon()));
        Assert.Equal("unknown", Assert.Single(Profile.MissionStats).Hash);

        game.Succeed(done => Profile.RequestDismissPost(["m2"], done));
        Assert.Empty(Profile.GetMessages(0));
    }

    [Fact]
    public void A_line_that_does_not_fit_ends_its_reply_as_malformed()
    {
        // A bare number, a line without its data, a negative nonce, a record that does not suit
        // its kind and a null within a list.
        string[] damaged =
            ["7", """{"CID":12}""", """{"CID":19,"nonce":-1}""", Line(7, """{"FID":"x"}"""), Line(9, "[null]")];
        foreach (var line in damaged)
        {
            // Without this the error of the previous round would still stand and the next line
            // would prove nothing.
            game.Transport.ClearServerError();

            // A good line follows the damaged one. The icon stays at -1, so nothing after the
            // damage is carried out. The line itself is the message if the check fails.
            Assert.True(Receive(line, """{"CID":11,"CartelData":{"Icon":4}}"""), line);
            Assert.Equal((ServerErrorType.MalformedData, -1), (game.Transport.GetErrorType(), Profile.GetCartelIcon()));
        }
    }

    [Fact]
    public void A_reply_with_one_wrong_bit_is_not_taken()
    {
        var reply = Seal("[]");
        for (var i = 0; i < reply.Length; i++)
        {
            // Flips the lowest bit of one byte; the same operation below puts it back, so each
            // round has exactly one wrong bit.
            reply[i] ^= 1;
            Assert.False(game.Transport.AddResponse(reply, quick: false, null, null));
            reply[i] ^= 1;
        }
    }

    [Fact]
    public void Error_dialogs_say_what_the_server_said()
    {
        // Writes a moment so many hours from the server's present, in the form that the server
        // uses. For example, 51 hours are shown as 2d 3h and 0.75 as 45m.
        string In(double hours) => new ServerTime(Profile.GetServerTime().AddHours(hours)).WireText;
        (string Error, string Shown)[] cases =
        [
            ("Already logged in", " [5]"),
            ("Out of cheese", " [2]"),
            ($"Profile blocked:p7:{In(51)}", "\nID : p7\n2d 3h "),
            ($"Profile blocked:p7:{In(400 * 24)}", "\nID : p7"),
            ($"BeingAttacked:{In(0.75)}", "45m."),
            ("BeingAttacked", "?."),
            ($"Server maintenance:{In(26)}", "2h 0m."),
        ];

        foreach (var (error, shown) in cases)
        {
            Assert.True(Receive($$"""{"CID":4,"Str":{{WireJson.Write(new MetaUTF8String(error))}}}"""));
            Assert.True(ServerErrorHandler.ProcessServerError(posHandler: null));
            // Only the end is compared. A block of 400 days ends with the id and shows no time, an
            // attack without a time shows "?", and unknown words end in [2].
            Assert.EndsWith(shown, Window.QuestionText);
            // Closes the question, so that the next round reads its own text.
            Window.Answer(null);
        }
    }

    [Fact]
    public void An_error_without_words_of_its_own_offers_to_try_again()
    {
        var answer = "";
        Assert.True(Receive($$"""{"CID":4,"Str":{{WireJson.Write(new MetaUTF8String("ProfileError4"))}}}"""));
        Assert.True(ServerErrorHandler.ProcessServerError(caption => answer = caption));

        // The tap reaches the handler only when the loop takes its next step.
        new Driver(game.Loop, Repository.Pictures).Tap("Try Again");
        game.Loop.Step();

        Assert.Equal("Try Again", answer);
    }

    [Fact]
    public void A_chat_cache_tells_new_changed_and_deleted_lines()
    {
        static MetaChatMessageAll List(string hash, params (string ID, string Text)[] lines) =>
            new() { Hash = hash, Messages = [.. lines.Select(Message)] };
        static MetaChatMessage Message((string ID, string Text) line) =>
            new() { InternalID = line.ID, Strs = [new(line.Text)] };
        var chat = Profile.GlobalChat;
        chat.DeltaChatMessages(List("h1", ("a", "hi"), ("b", "ho"), ("c", "hu")));

        // Against the first list, d is new, a is unchanged, b has another text and c is missing,
        // which makes it deleted.
        chat.DeltaChatMessages(List("h2", ("d", "new"), ("a", "hi"), ("b", "edited")));
        List<MetaChatMessage>[] changes = [chat.NewMessages, chat.ModMessages, chat.DelMessages];
        Assert.Equal(["d", "b", "c"], changes.Select(lines => lines.Single().InternalID!.ID));

        chat.DeltaChatMessages(List(""));
        // The last call keeps the hash and the three messages of the second list but empties the
        // list of new ones.
        Assert.Equal(("h2", 3, 0), (chat.ChatHash, chat.Messages.Count, chat.NewMessages.Count));
    }

    /// <summary>
    /// The record is a string within the line, so it is JSON inside JSON and gets escaped here.
    /// </summary>
    static string Line(int kind, string record) => Json.Write(new { CID = kind, DataObject = record });

    static byte[] Seal(string lines)
    {
        using var envelope = new Dravon.Server.Envelope(Access!.Value);
        return envelope.Seal(Encoding.UTF8.GetBytes(lines));
    }

    /// <returns>The error flag of the callback.</returns>
    bool Receive(params string[] lines)
    {
        // AddResponse only accepts the sealed bytes; the callback sets the flag while the messages
        // are handled. A malformed line is thus still accepted first and reported afterwards.
        var failed = false;
        Assert.True(game.Transport.AddResponse(Seal($"[{string.Join(',', lines)}]"),
            quick: false, error => failed = error, null));
        game.Transport.HandleReceivedMessages();
        return failed;
    }
}
