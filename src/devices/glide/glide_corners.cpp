#include "devices/glide/glide_corners.h"

#include "devices/glide/glide_binding.h"

void GlideVertices::Draw(GlideCall call)
{
    const int count = int(vertices_.size());
    if (count < 3)
        return;
    while (identity_.size() < vertices_.size())
        identity_.push_back(int(identity_.size()));

    const GrVertex* const v = vertices_.data();
    switch (call) {
    case GlideCall::Polygon:
        return grDrawPolygon(count, identity_.data(), v);
    case GlideCall::PlanarPolygon:
        return grDrawPlanarPolygon(count, identity_.data(), v);
    case GlideCall::ClippedPolygon:
        return guDrawPolygonVertexListWithClip(count, v);
    case GlideCall::Triangles:
        grDrawTriangle(&v[0], &v[1], &v[2]);
        if (count > 3)
            grDrawTriangle(&v[2], &v[3], &v[0]);
    }
}
