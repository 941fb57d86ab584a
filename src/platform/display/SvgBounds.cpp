/*
 * Measures SVG elements by walking their tree and asking cairo for the extents of each shape,
 * without drawing anything. The content is wrapped in a root element and parsed anew on each call.
 * Measurer goes down from there with the inherited style as an argument and the transforms in the
 * cairo context, and unites what comes back. Areas are in px, MeasuredScale times the units:
 * bounds() divides the result, covers() multiplies the point. One walk serves both questions, as
 * an Area carries the box and the answer for the point.
 */
#include "platform/display/SvgBounds.h"

#include <cairo.h>

#include <cmath>
#include <optional>
#include <pugixml.hpp>
#include <string_view>
#include <vector>

#include "platform/display/SvgPath.h"
#include "platform/display/SvgValues.h"

namespace {

constexpr double MeasuredScale = 4;  // px a unit: edges are right to a fortieth of a unit
constexpr int DeepestNesting = 64;   // an element may show itself by mistake

class Measurer {
 public:
  explicit Measurer(const pugi::xml_node& root) : _root(root) {
    // Cairo needs a surface even for mere measuring, so one pixel is enough. The context keeps its
    // own reference to it.
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, 1, 1);
    _context = cairo_create(surface);
    cairo_surface_destroy(surface);
    cairo_scale(_context, MeasuredScale, MeasuredScale);
  }
  ~Measurer() { cairo_destroy(_context); }
  Measurer(const Measurer&) = delete;
  Measurer& operator=(const Measurer&) = delete;

  Rect bounds() {
    const Rect px = children(_root, Style(), 0).bounds;
    return {px.x / MeasuredScale, px.y / MeasuredScale, px.width / MeasuredScale, px.height / MeasuredScale};
  }

  bool covers(Point point) {
    // Once this is set, each fill and line that is measured is tested for the point; bounds()
    // alone leaves it empty and skips those tests.
    _point = {point.x * MeasuredScale, point.y * MeasuredScale};
    return children(_root, Style(), 0).coversPoint;
  }

 private:
  // What elements cover, in px of the measuring surface.
  struct Area {
    Rect bounds;
    bool coversPoint = false;  // the one that is asked for

    void unite(const Area& other) {
      bounds = bounds.united(other.bounds);
      coversPoint |= other.coversPoint;
    }
    // The boxes are cut, not the shapes, so the result can be larger than what both really share.
    // The answer for the point has no such slack, as both must cover it.
    void cut(const Area& other) {
      bounds = bounds.intersection(other.bounds);
      coversPoint &= other.coversPoint;
    }
  };

  struct Style {  // what is inherited
    bool fill = true;
    cairo_fill_rule_t fillRule = CAIRO_FILL_RULE_WINDING;
    bool clips = false;  // shapes of a clip path
    bool stroke = false;
    double width = 1;
    double miterLimit = 4;
    cairo_line_cap_t cap = CAIRO_LINE_CAP_BUTT;
    cairo_line_join_t join = CAIRO_LINE_JOIN_MITER;

    // Missing attributes leave the value of the parent. Each element gets its own copy, so nothing
    // has to be undone on the way up.
    Style inside(const pugi::xml_node& element) const {
      Style style = *this;
      const auto value = [&](const char* name) { return std::string_view(element.attribute(name).value()); };
      if (!value("fill").empty()) style.fill = value("fill") != "none";
      // Inside a clip path another attribute holds the rule.
      const char* const rule = clips ? "clip-rule" : "fill-rule";
      if (!value(rule).empty())
        style.fillRule = value(rule) == "evenodd" ? CAIRO_FILL_RULE_EVEN_ODD : CAIRO_FILL_RULE_WINDING;
      if (!value("stroke").empty()) style.stroke = value("stroke") != "none";
      style.width = element.attribute("stroke-width").as_double(width);
      style.miterLimit = element.attribute("stroke-miterlimit").as_double(miterLimit);
      if (!value("stroke-linecap").empty())
        style.cap = value("stroke-linecap") == "round"    ? CAIRO_LINE_CAP_ROUND
                    : value("stroke-linecap") == "square" ? CAIRO_LINE_CAP_SQUARE
                                                          : CAIRO_LINE_CAP_BUTT;
      if (!value("stroke-linejoin").empty())
        style.join = value("stroke-linejoin") == "round"   ? CAIRO_LINE_JOIN_ROUND
                     : value("stroke-linejoin") == "bevel" ? CAIRO_LINE_JOIN_BEVEL
                                                           : CAIRO_LINE_JOIN_MITER;
      return style;
    }
  };

  pugi::xml_node referred(std::string_view reference) const {
    const std::size_t begin = reference.find('#');
    if (begin == std::string_view::npos) return {};
    // From "url(#cut)" this takes 8 - 4 - 1 = 3 characters, "cut". In a plain "#cut" no bracket is
    // found, and the huge count simply runs to the end.
    const std::string_view id = reference.substr(begin + 1, reference.find(')') - begin - 1);
    return _root.find_node([&](const pugi::xml_node& node) { return id == node.attribute("id").value(); });
  }

  Area children(const pugi::xml_node& group, const Style& style, int depth) {
    Area area;
    for (const pugi::xml_node& child : group.children()) area.unite(element(child, style, depth + 1));
    return area;
  }

  Area element(const pugi::xml_node& node, const Style& around, int depth) {
    const std::string_view name = node.name();
    // A reference that leads nowhere arrives as an empty node and ends here, as do texts and
    // comments. The depth limit ends the circle when a use element leads back to itself.
    if (node.type() != pugi::node_element || depth > DeepestNesting) return {};
    // What stands in defs counts only where something refers to it.
    if (name == "defs" || std::string_view(node.attribute("display").value()) == "none") return {};

    cairo_save(_context);
    const Matrix m = svgTransform(node.attribute("transform").value());
    const cairo_matrix_t matrix{m.a, m.b, m.c, m.d, m.tx, m.ty};
    // Cairo transforms points as they are added, so the matrix must be set before the path.
    cairo_transform(_context, &matrix);
    const Style style = around.inside(node);
    Area area;
    if (name == "g" || name == "svg" || name == "a" || name == "switch") {
      area = children(node, style, depth);
    } else if (name == "use") {
      cairo_translate(_context, node.attribute("x").as_double(), node.attribute("y").as_double());
      const pugi::xml_attribute link =
          node.attribute("href") ? node.attribute("href") : node.attribute("xlink:href");
      area = element(referred(link.value()), style, depth + 1);
    } else if (addShape(node)) {
      area = measureShape(style);
    }
    const pugi::xml_node clip = referred(node.attribute("clip-path").value());
    if (clip && std::string_view(clip.attribute("clipPathUnits").value()) != "objectBoundingBox")
      area.cut(children(clip, Style{.clips = true}, depth));
    cairo_restore(_context);
    return area;
  }

  // False for elements without a shape of their own.
  bool addShape(const pugi::xml_node& node) {
    const std::string_view name = node.name();
    const auto value = [&](const char* attribute) { return node.attribute(attribute).as_double(); };
    // The path isn't part of what cairo_save() keeps, so that of the last shape must go first.
    cairo_new_path(_context);
    if (name == "path") {
      addSvgPath(_context, node.attribute("d").value());
    } else if (name == "rect") {
      cairo_rectangle(_context, value("x"), value("y"), value("width"), value("height"));
    } else if (name == "circle" || name == "ellipse") {
      const bool circle = name == "circle";
      cairo_save(_context);
      cairo_translate(_context, value("cx"), value("cy"));
      cairo_scale(_context, value(circle ? "r" : "rx"), value(circle ? "r" : "ry"));
      cairo_arc(_context, 0, 0, 1, 0, 2 * M_PI);
      cairo_close_path(_context);
      cairo_restore(_context);
    } else if (name == "line") {
      cairo_move_to(_context, value("x1"), value("y1"));
      cairo_line_to(_context, value("x2"), value("y2"));
    } else if (name == "polyline" || name == "polygon") {
      const std::vector<double> points = svgNumbers(node.attribute("points").value());
      // The first cairo_line_to() acts as a move, as the path is new. A single number left at the
      // end is ignored: five numbers give two points.
      for (std::size_t i = 0; i + 1 < points.size(); i += 2)
        cairo_line_to(_context, points[i], points[i + 1]);
      if (name == "polygon") cairo_close_path(_context);
    } else {
      return false;
    }
    return true;
  }

  // The path stands in px; so must the line, or its box would be turned once more.
  Area measureShape(const Style& style) {
    cairo_matrix_t matrix;
    cairo_get_matrix(_context, &matrix);
    const double scale = std::sqrt(std::abs(matrix.xx * matrix.yy - matrix.xy * matrix.yx));
    cairo_identity_matrix(_context);
    double left = 0, top = 0, right = 0, bottom = 0;
    Area area;
    if (style.fill) {
      cairo_set_fill_rule(_context, style.fillRule);
      cairo_fill_extents(_context, &left, &top, &right, &bottom);
      // Cairo takes the point in the current coordinates, which are px now.
      area = {{left, top, right - left, bottom - top},
              _point && cairo_in_fill(_context, _point->x, _point->y)};
    }
    if (style.stroke && style.width > 0) {
      cairo_set_line_width(_context, style.width * scale);
      cairo_set_line_cap(_context, style.cap);
      cairo_set_line_join(_context, style.join);
      cairo_set_miter_limit(_context, style.miterLimit);
      cairo_stroke_extents(_context, &left, &top, &right, &bottom);
      area.unite({{left, top, right - left, bottom - top},
                  _point && cairo_in_stroke(_context, _point->x, _point->y)});
    }
    return area;
  }

  pugi::xml_node _root;
  cairo_t* _context;
  std::optional<Point> _point;  // px
};

pugi::xml_document parsed(const std::string& content) {
  pugi::xml_document document;
  // The root makes one tree of content that has several elements side by side.
  document.load_string(("<svg>" + content + "</svg>").c_str());
  return document;
}

}  // namespace

Rect svgBounds(const std::string& content) {
  // The Measurer holds only a handle into the tree, so the document must outlive it.
  const pugi::xml_document document = parsed(content);
  return Measurer(document.first_child()).bounds();
}

bool svgCovers(const std::string& content, Point point) {
  const pugi::xml_document document = parsed(content);
  return Measurer(document.first_child()).covers(point);
}
