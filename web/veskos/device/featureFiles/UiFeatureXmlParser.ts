import { XMLValidator } from 'fast-xml-parser';
import { logger } from '../../foundation/logging/logger';
import { createXmlParser } from '../utils/xml/parseListing';

/** The elements that are lists, also where there is only one. */
const LISTS = /(^|\.)(ModelId|SubcardName)$/;

/**
 * Reads the console's own feature files, which say what the console does differently for some models. What a device can
 * do stands in its feature description instead.
 */
export class UiFeatureXmlParser {
  static async getInstance(): Promise<UiFeatureXmlParser> {
    return new UiFeatureXmlParser();
  }

  readonly #parser = createXmlParser({
    attributeNamePrefix: '',
    parseAttributeValue: false,
    isArray: (_name, path) => LISTS.test(String(path)),
  });

  /** Reads a feature file. Nothing checks that it has this `Shape`. Rejects when the file is missing or damaged. */
  async parseFromUiFeature<Shape>(fileName: string): Promise<Shape> {
    try {
      const response = await fetch(new URL(`config/uiFeature/${fileName}`, document.baseURI));
      if (!response.ok) throw new Error(`${fileName} was answered with status ${response.status}.`);
      const text = await response.text();
      // The text is checked first, because the parser itself would pass over a tag that is not closed. A file may have
      // several elements at its top.
      const verdict = XMLValidator.validate(`<File>${text.replace(/^\s*<\?xml.*?\?>/, '')}</File>`);
      if (verdict !== true) throw new Error(`${fileName}, line ${verdict.err.line}: ${verdict.err.msg}`);
      return this.#parser.parse(text);
    } catch (error) {
      logger.error('解析 UI Feature XML 失败', error);
      throw error;
    }
  }
}
