import { useCallback, useSyncExternalStore } from 'react';
import { watchFields } from '../foundation/stores/storeFields';
import { type LayerEditorState, useEditorStore } from './layerEditorStore';

/**
 * Gives a view one fact of the editor that follows from these fields alone. It is for views of which a large project
 * has hundreds: the fact is worked out again only when one of the fields has changed, and not at every step of a drag.
 * The list of fields must stay the same object.
 */
export function useEditorFields<Value>(
  fields: readonly (keyof LayerEditorState)[],
  select: (editor: LayerEditorState) => Value,
): Value {
  const watch = useCallback((onChange: () => void) => watchFields(useEditorStore, fields, onChange), [fields]);
  return useSyncExternalStore(watch, () => select(useEditorStore.getState()));
}
