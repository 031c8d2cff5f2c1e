using static Dravon.Server.CartelMembership;

namespace Dravon.Server;

/// <summary>Founds a cartel, which the player leads.</summary>
sealed class CreateCartel2 : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var tunables = profile.Data.Tunables;
        var charter = CartelForm.Read(request.PlayerText(0), request.PlayerText(1), request.Ints, tunables);
        var refusal = charter == null ? NotPermitted
            : ObjectionToAnyCartel(profile)
                ?? (profile.Pay(tunables.CartelCostToCreate2) ? null : Refusals.CannotPay);
        if (refusal != null)
        {
            reply.Refuse(refusal);
            return;
        }

        var id = profile.NewID();
        profile.Ledger.Charters[id] = charter!;
        Enter(profile, id);
        SendOwnCartel(profile, reply);
    }
}
