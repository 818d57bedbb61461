import type { Ref } from 'react';

interface FileInputProps {
  ref: Ref<HTMLInputElement>;
  id?: string;
  extensions: readonly string[];
  isMultiple?: boolean;
  onChoose(files: readonly File[]): void;
}

/** The browser's own dialog for files. It has no look: a button opens it by a click on the element. */
export const FileInput = ({ extensions, isMultiple, onChoose, ...input }: FileInputProps) => (
  <input
    {...input}
    type="file"
    hidden
    multiple={isMultiple}
    accept={extensions.map((extension) => `.${extension}`).join()}
    onChange={({ currentTarget }) => {
      onChoose([...(currentTarget.files ?? [])]);
      // The same files can be chosen again.
      currentTarget.value = '';
    }}
  />
);
