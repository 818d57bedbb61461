import attributes from './attributes.json';
import canvas from './canvas.json';
import deviceInfo from './deviceInfo.json';
import groupEditor from './groupEditor.json';
import maintenance from './maintenance.json';
import page from './page.json';
import sourceList from './sourceList.json';
import sources from './sources.json';
import switcher from './switcher.json';
import tbar from './tbar.json';

/** The texts of the tabs and of the frame around them, by id. Each has its languages in the order of the columns. */
export const FEATURE_TEXTS = {
  attributes,
  canvas,
  deviceInfo,
  groupEditor,
  maintenance,
  page,
  sourceList,
  sources,
  switcher,
  tbar,
};
