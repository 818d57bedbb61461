import { createContext, use } from 'react';
import { HIGHLIGHT_COLOUR } from '../layout/highlightKeyword';
import { splitAtKeyword } from '../layout/splitAtKeyword';

/** The text that the operator searches for in the lists inside. It is empty without a search. */
export const SearchContext = createContext('');

/** The colour of the parts that match the search. */
export const SearchColourContext = createContext(HIGHLIGHT_COLOUR);

/** A text in a list that can be searched. The parts that match the search are marked. */
export function SearchedText({ text }: { text: string }) {
  const colour = use(SearchColourContext);
  let offset = 0;
  return splitAtKeyword(text, use(SearchContext)).map((piece, place) => {
    offset += piece.length;
    return place % 2 === 1 ? (
      <mark key={offset} className="search-hit" style={{ color: colour }}>
        {piece}
      </mark>
    ) : (
      piece
    );
  });
}
