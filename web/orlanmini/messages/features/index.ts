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

/** What the tabs and the frame around them say beyond the page's tables. By id, in the order of their columns. */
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
