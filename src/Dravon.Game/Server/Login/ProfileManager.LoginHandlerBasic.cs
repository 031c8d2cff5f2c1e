/*
 * Logs in to the remembered profile, or has one created when LoadIdentity finds none, then waits
 * for the reply and lets Finish report the outcome.
 */
namespace Dravon;

public sealed partial class ProfileManager
{
    /// <summary>Logs in with the device's identity alone.</summary>
    public sealed class LoginHandlerBasic(ProfileManager prof) : LoginHandler(prof, "A")
    {
        public override Steps Execute(LoginDelegate? del)
        {
            Prof.ProfilePermutation = (int)ProfilePermutationEnum.Unknown0;
            if (LoadIdentity())
                Prof.RequestLogIn2("", AuthProvider, Awaited());
            else
                Prof.RequestCreateProfile2("", AuthProvider, Awaited());

            yield return Response;
            Finish(del);
        }
    }
}
