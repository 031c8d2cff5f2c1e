namespace Dravon.Server;

/// <summary>Settles an attack on a resource base: a win brings its loot and the base itself.</summary>
sealed class RBaseAttackEnd : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Record<MetaEndMissionData>(0) is not { } end)
        {
            reply.Fail();
            return;
        }

        var bases = profile.State<ResourceBases>();
        if (!bases.AttackStarted || ResourceBases.Find(bases.Attacked, profile) is not { } card
            || ResourceBases.StageOf(card, profile) is not { } stage)
        {
            Spoils.Refuse(reply);
            return;
        }

        (bases.Attacked, bases.AttackStarted) = (null, false);
        var spoils = new Spoils(profile, PlayerProfile.Source.PvE);
        if (end.W)
        {
            spoils.Stage(end, stage);
            ResourceBases.Capture(card, profile);
        }

        spoils.Report(reply);
    }
}
