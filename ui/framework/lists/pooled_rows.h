#pragma once

#include <vector>

#include "ui/framework/lists/ui_pool.h"

// The usual use of a UIPool: one row for each model.
namespace zr {

// Hides the template and gives it to the pool, unless that has one. Free rows wait beside the template, or in the cache.
template <class Row>
void InitPoolOnce(UIPool<Row>& pool, Ref<Row> prefab, Ref<SceneObject> cache = {}) {
  if (pool.IsInitialized()) return;
  prefab->Object().SetActive(false);
  pool.Init(prefab, cache ? cache : prefab->Object().Parent());
}

// Calls paint(row, model) for each model, and puts the rows in the models' order below `parent`.
template <class Row, class Model, class Paint>
std::vector<Ref<Row>> RepaintRows(UIPool<Row>& pool, Ref<SceneObject> parent,
                                  const std::vector<Model>& models, Paint paint) {
  std::vector<Ref<Row>> rows = pool.ReleaseAllExtraAndGetRangeIncludingActive(int(models.size()), parent);
  for (size_t i = 0; i < models.size(); i++) {
    rows[i]->Object().SetSiblingIndex(parent->ChildCount());
    paint(*rows[i], models[i]);
  }
  return rows;
}

// For rows that need nothing but their model.
template <class Row, class Model>
void RepaintRows(UIPool<Row>& pool, Ref<SceneObject> parent, const std::vector<Model>& models) {
  RepaintRows(pool, parent, models, [](Row& row, const Model& model) { row.Repaint(model); });
}

}  // namespace zr
