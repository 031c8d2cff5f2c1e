namespace Dravon;

/// <summary>The layers of drawing and physics. Content names them without "User_".</summary>
public enum Layers
{
    Default = 0,
    TransparentFX = 1,
    IgnoreRaycast = 2,
    Water = 4,
    User_Player = 8,
    User_Enemy = 9,
    User_EnemyProjectile = 10,
    User_Projectile = 11,
    User_CarSurface = 12,
    User_QORUI = 13,
    User_HUD = 14,
    User_ShadowReceive = 15,
    User_ShootableProjectile = 16,
    User_DestroySurface = 17,
    User_Bullet_PassThrough = 18,
    User_BlueScreen = 19,
    User_HitProxy = 20,
    User_QORModalUI = 21,
    User_UIBluescreen = 22,
    User_GridCell = 24,
    User_NearRenderEnemy = 25,
    User_OnboardingChars = 27,
    User_Shop2D = 28,
    User_Shop2DOverlay = 29,
    User_Shop3D = 30,
    User_UI3D = 31,
}
