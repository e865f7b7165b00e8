#pragma once

#include <cmath>

// Points and directions in space.

struct vec3 {
    float X, Y, Z;

    vec3 operator+(const vec3& other) const { return {X + other.X, Y + other.Y, Z + other.Z}; }
    vec3 operator-(const vec3& other) const { return {X - other.X, Y - other.Y, Z - other.Z}; }
    vec3 operator*(float factor) const { return {X * factor, Y * factor, Z * factor}; }
};

inline float Dot(const vec3& a, const vec3& b)
{
    return a.X * b.X + a.Y * b.Y + a.Z * b.Z;
}

inline vec3 Cross(const vec3& a, const vec3& b)
{
    return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
}

inline float Length(const vec3& v)
{
    return std::sqrt(Dot(v, v));
}

// Of length 1, unless it has no direction.
inline vec3 Normalised(const vec3& v)
{
    const float length = Length(v);
    return length > 0 ? v * (1 / length) : v;
}

// Three rows. Vectors are rows too, and stand on its left.
struct mat3 {
    vec3 R0, R1, R2;
};

inline vec3 operator*(const vec3& v, const mat3& m)
{
    return m.R0 * v.X + m.R1 * v.Y + m.R2 * v.Z;
}

inline mat3 Transposed(const mat3& m)
{
    return {{m.R0.X, m.R1.X, m.R2.X}, {m.R0.Y, m.R1.Y, m.R2.Y}, {m.R0.Z, m.R1.Z, m.R2.Z}};
}
