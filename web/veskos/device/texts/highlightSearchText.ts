import { highlightKeyword, SECOND_HIGHLIGHT_COLOUR } from '../../foundation/layout/highlightKeyword';

export const highlightSearchText: typeof highlightKeyword = (text, searchText, tag, colour = SECOND_HIGHLIGHT_COLOUR) =>
  highlightKeyword(text, searchText, tag, colour);
