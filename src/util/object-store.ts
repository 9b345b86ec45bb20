/**
 * One object store of the device, in a database of its own that is made when it is first opened. The function given
 * back runs one request in one transaction, and resolves when that is complete: an accepted request alone may still be
 * undone. `failure` is the error's text when the device gives none.
 */
export function objectStore(database: string, name: string, options?: IDBObjectStoreParameters) {
  return async <Result>(
    mode: IDBTransactionMode,
    work: (store: IDBObjectStore) => IDBRequest<Result>,
    failure: string,
  ): Promise<Result> => {
    const opened = await openDb(database, name, options);
    try {
      // The phone ends apps, seldom itself: what the system has taken over is safe, and far sooner than what is on disk.
      return await completed(opened.transaction(name, mode, { durability: 'relaxed' }), name, work, failure);
    } finally {
      opened.close();
    }
  };
}

function openDb(database: string, name: string, options?: IDBObjectStoreParameters): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    if (!window.indexedDB) throw new Error('This device has no object store');
    const request = indexedDB.open(database, 1);
    request.onupgradeneeded = () => {
      if (!request.result.objectStoreNames.contains(name)) request.result.createObjectStore(name, options);
    };
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error ?? new Error('db-open-failed'));
  });
}

function completed<Result>(
  transaction: IDBTransaction,
  name: string,
  work: (store: IDBObjectStore) => IDBRequest<Result>,
  failure: string,
): Promise<Result> {
  return new Promise((resolve, reject) => {
    const request = work(transaction.objectStore(name));
    transaction.oncomplete = () => resolve(request.result);
    transaction.onabort = () => reject(transaction.error ?? new Error(failure));
  });
}
