import { createContext, use } from 'react';
import { splitAtKeyword } from '../layout/highlightKeyword';

/** What the operator searches for in the lists inside. Empty without a search. */
export const SearchContext = createContext('');

/** A text of a list that can be searched. What was searched for is marked in it. */
export function SearchedText({ text }: { text: string }) {
  let offset = 0;
  return splitAtKeyword(text, use(SearchContext)).map((piece, place) => {
    offset += piece.length;
    return place % 2 === 1 ? (
      <mark key={offset} className="search-hit">
        {piece}
      </mark>
    ) : (
      piece
    );
  });
}
