import { ROUTES } from '../config/routes';

const TOPS: Readonly<Record<string, string | undefined>> = {
  [ROUTES.screen]: '210px',
  [ROUTES.editor]: '164px',
  [ROUTES.mvr]: '174px',
  '/mini-setting': '4px',
};

/** Gives the distance from the top at which the content of a page begins, below its bars. */
export const getPageHeaderOffset = ({ pathname }: { pathname: string }) => ({ top: TOPS[pathname] ?? '137px' });
