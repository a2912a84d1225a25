/** A screen text in both languages: a missing one does not compile. */
export type Text = readonly [zh: string, en: string];
export type TextSection = Readonly<Record<string, Text>>;
export type Texts<S extends TextSection> = Readonly<Record<keyof S, string>>;

export type Language = 'zh' | 'en';

const KEY = 'language';

export function currentLanguage(): Language {
  return localStorage.getItem(KEY) === 'en' ? 'en' : 'zh';
}

/** Pages take their texts when they are built: reload the document after a change. */
export function setLanguage(language: Language): void {
  localStorage.setItem(KEY, language);
}

/** One section's texts in the user's language. */
export function textsOf<S extends TextSection>(section: S): Texts<S> {
  const index = currentLanguage() === 'en' ? 1 : 0;
  const entries = Object.entries(section).map(([key, text]) => [key, text[index]]);
  return Object.fromEntries(entries) as Texts<S>;
}
