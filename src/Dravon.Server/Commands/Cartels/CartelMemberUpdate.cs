namespace Dravon.Server;

/// <summary>Has nothing to renew, as a member's record is made from the profile whenever it is asked for.</summary>
sealed class CartelMemberUpdate : CartelMemberQ;
