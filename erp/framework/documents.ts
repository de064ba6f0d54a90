/** What is fetched without a session, by its path below the server's root. */
export type Documents = Record<string, (query: URLSearchParams) => string>;
