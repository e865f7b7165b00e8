#include "gui/region.h"

#include <algorithm>

void RegionRectangleList::SubtractRectangle(const ScreenRectangle& taken)
{
    std::vector<ScreenRectangle> left;
    for (const ScreenRectangle& whole : rectangles_) {
        // What remains above, below and at the sides.
        const int top = std::max(whole.y1, taken.y1), bottom = std::min(whole.y2, taken.y2);
        if (top > bottom || taken.x1 > whole.x2 || taken.x2 < whole.x1) {
            left.push_back(whole);
            continue;
        }
        for (const ScreenRectangle& part :
             {ScreenRectangle{whole.x1, whole.y1, whole.x2, top - 1},
              ScreenRectangle{whole.x1, top, taken.x1 - 1, bottom},
              ScreenRectangle{taken.x2 + 1, top, whole.x2, bottom},
              ScreenRectangle{whole.x1, bottom + 1, whole.x2, whole.y2}})
            if (part.x1 <= part.x2 && part.y1 <= part.y2)
                left.push_back(part);
    }
    rectangles_ = std::move(left);
}
