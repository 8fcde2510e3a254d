// Numbers of any length without rounding, by OpenSSL: what calculated ones are compared with.
#pragma once

#include <cmath>
#include <cstdint>
#include <memory>

#include <openssl/bn.h>

class Exact {
public:
    explicit Exact(double mantissa, std::int64_t exponent = 0) : _exponent(exponent) {
        constexpr int kDigits = 53;  // of a double, in twos
        int twos;
        const auto whole = std::int64_t(std::ldexp(std::frexp(mantissa, &twos), kDigits));
        BN_set_word(_whole.get(), std::uint64_t(std::abs(whole)));
        BN_set_negative(_whole.get(), whole < 0);
        for (twos -= kDigits; twos > 0; --twos) BN_mul_word(_whole.get(), 2);
        for (; twos < 0; ++twos, --_exponent) BN_mul_word(_whole.get(), 5);  // a half is 5 / 10
    }

    bool IsZero() const { return BN_is_zero(_whole.get()); }
    Exact Abs() const { return BN_is_negative(_whole.get()) ? *this * Exact(-1) : *this; }
    Exact Power(int power) const {
        Exact result(1);
        for (; power > 0; --power) result = result * *this;
        return result;
    }

    friend Exact operator*(const Exact& a, const Exact& b) {
        static const std::unique_ptr<BN_CTX, decltype(&BN_CTX_free)> context(BN_CTX_new(), BN_CTX_free);
        Exact product;
        BN_mul(product._whole.get(), a._whole.get(), b._whole.get(), context.get());
        product._exponent = a._exponent + b._exponent;
        return product;
    }
    friend Exact operator+(const Exact& a, const Exact& b) {
        if (a.IsZero()) return b;
        if (b.IsZero()) return a;
        const std::int64_t exponent = std::min(a._exponent, b._exponent);
        Exact sum;
        BN_add(sum._whole.get(), a.In(exponent).get(), b.In(exponent).get());
        sum._exponent = exponent;
        return sum;
    }
    friend Exact operator-(const Exact& a, const Exact& b) { return a + b * Exact(-1); }
    friend bool operator<=(const Exact& a, const Exact& b) {
        const Exact left = b - a;
        return !BN_is_negative(left._whole.get());
    }

private:
    Exact() = default;
    // The whole number that, with that smaller exponent, has the same value.
    std::shared_ptr<BIGNUM> In(std::int64_t exponent) const {
        std::shared_ptr<BIGNUM> whole(BN_dup(_whole.get()), BN_free);
        for (std::int64_t step = exponent; step < _exponent; ++step) BN_mul_word(whole.get(), 10);
        return whole;
    }

    std::shared_ptr<BIGNUM> _whole{BN_new(), BN_free};
    std::int64_t _exponent = 0;  // the value is whole * 10^exponent
};
