import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { KeyArea } from '../../foundation/types/deskKeys';
import type { PanelLayout } from '../keys/layouts';

/** The areas of the layout with what their keys show now. */
export function useLiveKeyList(layout: PanelLayout, _config: CustomConfig | undefined): readonly KeyArea[] {
  return layout;
}
