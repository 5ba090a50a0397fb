/*
 * Hands out a player's coupons, judges whether they still work, lists them and spends their uses.
 * GiveCoupon fills player.coupons, and IsValid both sorts the lists of OwnCoupons and guards
 * UseCoupon. The two routes share UseCoupon, which refuses by throwing, so a tempToken is made
 * only after the use has been counted.
 */
namespace Streetlore.Server;

// Coupons in a player's pocket.
partial class Calls
{
    const int MostCoupons = 200;

    void Coupons()
    {
        On("POST /players/couponCode", ask =>
        {
            UseCoupon(ask);
            return null;
        });
        On("POST /coupons/token", ask =>
        {
            UseCoupon(ask);
            return new { tempToken = NewId() };
        });
    }

    void GiveCoupon(Player player, string name)
    {
        // With 200 held, one makes room: the first that is no longer valid, or else the front one,
        // the earliest added.
        if (player.coupons.Count >= MostCoupons) player.coupons.Remove(player.coupons.Find(own => !IsValid(own)) ?? player.coupons[0]);
        player.coupons.Add(new() { id = NewId(), name = name, since = Now, until = WorldData.LastDay(CouponNamed(name), Now) });
    }

    Coupon CouponNamed(string name)
        => world.Coupons.coupons.Called(name) ?? throw new Refused("no_such_coupon", "找不到這張券。", "There is no such coupon.");
    /// <summary>
    /// A limit of -1 is endless. With a limit of 3, used = 2 still passes and used = 3 does not.
    /// </summary>
    static bool IsLeft(int limit, int used) => limit == -1 || used < limit;
    bool IsKnown(Player.Coupon own) => world.Coupons.coupons.Called(own.name) is not null;
    /// <summary>
    /// IsKnown has to come first, because CouponNamed throws for an unknown name.
    /// </summary>
    bool IsValid(Player.Coupon own) => IsKnown(own) && own.until > Now && IsLeft(CouponNamed(own.name).uses, own.used);

    object OwnCoupons(Player player)
    {
        // Throws for an unknown coupon, so both lists below filter by IsKnown first.
        object Record(Player.Coupon own)
        {
            var coupon = CouponNamed(own.name);
            return new
            {
                _id = own.id,
                player.playerID,
                couponID = "coupon-" + own.name,
                redeemed = !IsLeft(coupon.uses, own.used),
                createdAt = own.since,
                expiryTime = own.until,
                expired = own.until <= Now,
                code = new
                {
                    codeType = coupon.codeKind,
                    code = coupon.code != "" ? coupon.code : coupon.link != "" ? world.OurPage(coupon.link) : own.name,
                },
                useCount = own.used,
                useCode = coupon.password != "",
                useCountLimit = coupon.uses,
            };
        }
        return new
        {
            validCoupons = player.coupons.Where(IsValid).Select(Record),
            invalidCoupons = player.coupons.Where(own => IsKnown(own) && !IsValid(own)).Select(Record),
        };
    }

    void UseCoupon(Ask ask)
    {
        if (ask.player.coupons.Find(own => own.id == ask.Text("pCouponID")) is not { } coupon || !IsValid(coupon))
            throw new Refused("coupon_over", "這張券不能用了。", "This coupon can no longer be used.");
        var guesses = "password:" + coupon.id;
        // The tally is checked before the password: after MostGuesses even the right one no longer
        // opens.
        bool IsOpenTo(string password) => Used(ask.player, guesses).total < MostGuesses && Passwords.Same(password, ask.Text("useCode"));
        if (CouponNamed(coupon.name).password is { Length: > 0 } password && !IsOpenTo(password))
        {
            Use(ask.player, guesses, MostGuesses, "試得太多了，請明天再來。", "Too many tries. Come back tomorrow.");
            throw new Refused("wrong_code", "密碼不對。", "That is not the password.") { leavesItsMark = true };
        }
        coupon.used++;
    }
}
