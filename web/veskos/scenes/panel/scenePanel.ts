import { createAtom } from '../../foundation/stores/atom';

/** Whether the operating page shows its list of presets. The navigation folds it. */
export const isScenePanelOpenAtom = createAtom('scene-panel-open', true);
