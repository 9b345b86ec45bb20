/** Makes one of its own for each record, such as a form. It stays, with what it holds, until the page is closed. */
export function oneForEach<Id, Own>(make: (id: Id) => Own): (id: Id) => Own {
  const made = new Map<Id, Own>();
  return (id) => {
    const own = made.get(id) ?? make(id);
    made.set(id, own);
    return own;
  };
}
