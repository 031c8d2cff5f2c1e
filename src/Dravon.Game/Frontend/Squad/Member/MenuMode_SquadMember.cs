namespace Dravon;

// Later: the screen of one member.
public class MenuMode_SquadMember : MenuMode
{
    public static List<MetaID> SquadCardList { get; set; } = [];

    public static int CurrSquadIdx { get; set; }
}
