import { noChange } from 'lit-html';
import { Directive, directive, type ElementPart, type PartInfo } from 'lit-html/directive.js';

/** The `data-` marks of an element by which others find it, without their first word. */
export type Marks = Record<string, unknown>;

class MarkDirective extends Directive {
  render(_marks?: Marks): unknown {
    return noChange;
  }

  override update({ element }: ElementPart & PartInfo, [marks]: [Marks?]): unknown {
    for (const [name, value] of Object.entries(marks ?? {})) element.setAttribute(`data-${name}`, String(value));
    return noChange;
  }
}

export const marked = directive(MarkDirective);
