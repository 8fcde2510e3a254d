#include "bench/Child.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <stdexcept>
#include <utility>

#include <sys/wait.h>
#include <unistd.h>

Child::Child(const std::function<std::string()>& work) {
    std::fflush(stdout);  // or the child would say it too
    int ends[2];
    if (pipe(ends) != 0 || (_process = fork()) < 0) throw std::runtime_error("no second process can be started");
    if (_process == 0) {
        close(ends[0]);
        std::string answer;
        int result = EXIT_SUCCESS;
        try {
            answer = work();
        } catch (const std::exception& failure) {
            answer = failure.what();
            result = EXIT_FAILURE;
        }
        std::fflush(stdout);
        const bool isTold = write(ends[1], answer.data(), answer.size()) == ssize_t(answer.size());
        _exit(isTold ? result : EXIT_FAILURE);
    }
    close(ends[1]);
    _answer = ends[0];
}

Child::Child(Child&& other) noexcept : _process(std::exchange(other._process, -1)), _answer(std::exchange(other._answer, -1)) {}

Child::~Child() {
    if (_answer >= 0) close(_answer);
    if (_process <= 0) return;
    kill(_process, SIGKILL);  // nobody wants to know its answer
    waitpid(_process, nullptr, 0);
}

std::string Child::Answer() {
    std::string answer;
    char part[4096];
    for (ssize_t size; (size = read(_answer, part, sizeof part)) > 0;) answer.append(part, std::size_t(size));
    int status = 0;
    waitpid(std::exchange(_process, -1), &status, 0);
    if (status != 0) throw std::runtime_error(answer.empty() ? "it crashed" : answer);
    return answer;
}
