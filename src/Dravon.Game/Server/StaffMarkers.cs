namespace Dravon;

/// <summary>
/// The numbers by which a deployment marks its administrators and testers. None is set unless the program is told one.
/// </summary>
public static class StaffMarkers
{
    static StaffMarkers() => GameLoop.OnReset(() => Administrator = Tester = 0);

    public static int Administrator { get; set; }

    public static int Tester { get; set; }

    extension(Profile profile)
    {
        /// <summary>0 never matches: it is what every profile without a marker has.</summary>
        public bool IsAdministrator => Administrator != 0 && profile.NGC4826 == Administrator;

        public bool IsTester => Tester != 0 && profile.NGC7293 == Tester;
    }
}
